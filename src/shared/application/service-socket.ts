import { net } from 'electron';

/** Sockets of the application process: Node's own know neither a company's proxy nor its certificates. */
export const serviceSocket = (): typeof WebSocket => net.WebSocket as unknown as typeof WebSocket;
