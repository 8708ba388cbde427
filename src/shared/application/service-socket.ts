import { net } from 'electron';

/** Returns the WebSocket class for the application process. Node's own ignores a company's proxy and certificates. */
export const serviceSocket = (): typeof WebSocket => net.WebSocket as unknown as typeof WebSocket;
