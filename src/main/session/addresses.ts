const withoutEnd = (address: string) => address.replace(/\/+$/, '');

export function serviceAddresses(env: Record<string, string | undefined>): { api: string; ws: string } {
  const api = withoutEnd(env.ZAVI_API_URL || 'https://api.zavi-bolm.example');
  return { api, ws: withoutEnd(env.ZAVI_WS_URL || api.replace(/^http/, 'ws')) };
}

export const { api: API_URL, ws: WS_URL } = serviceAddresses(process.env);
