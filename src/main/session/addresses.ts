const withoutEnd = (address: string) => address.replace(/\/+$/, '');

/** The service's REST base and the base of its live sockets. */
export const API_URL = withoutEnd(process.env.ZAVI_API_URL || 'https://api.zavi-bolm.example');
export const WS_URL = withoutEnd(process.env.ZAVI_WS_URL || API_URL.replace(/^http/, 'ws'));
