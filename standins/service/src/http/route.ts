import type { Call } from './call';

/** The people who may send the request: anyone, all signed-in people, or only those with a confirmed e-mail address. */
type Access = 'public' | 'signedIn' | 'verified';

export interface Route {
  method: string;
  path: string;
  access: Access;
  handle: (call: Call) => unknown;
}

const define =
  (method: string) =>
  (path: string, handle: Route['handle'], access: Access = 'verified'): Route => ({
    method,
    path,
    access,
    handle,
  });

export const get = define('GET');
export const post = define('POST');
export const put = define('PUT');
export const patch = define('PATCH');
export const del = define('DELETE');

export interface Match {
  route: Route;
  params: Record<string, string>;
}

/** Creates a function that finds the first matching route. Fixed paths must precede those with placeholders. */
export function matcher(routes: readonly Route[]) {
  const compiled = routes.map((route) => {
    const names: string[] = [];
    const source = route.path.replace(/:(\w+)/g, (_, name: string) => {
      names.push(name);
      return '([^/]+)';
    });
    return { route, names, pattern: new RegExp(`^${source}$`) };
  });
  return (method: string, path: string): Match | 'method' | null => {
    let known = false;
    for (const { route, names, pattern } of compiled) {
      const found = pattern.exec(path);
      if (!found) continue;
      known = true;
      if (route.method !== method) continue;
      return {
        route,
        params: Object.fromEntries(names.map((name, i) => [name, decodeURIComponent(found[i + 1] ?? '')])),
      };
    }
    return known ? 'method' : null;
  };
}
