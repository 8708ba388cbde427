import { getApi } from '@/store/state';

/**
 * Keeps one value for each place while the service hasn't said who the person is. The values are dropped with the
 * session, so that the next person to sign in gets none of them.
 */
export function untilKnown<Value>(): () => Map<string, Value> {
  let session = getApi();
  let places = new Map<string, Value>();
  return () => {
    if (session !== getApi()) places = new Map();
    session = getApi();
    return places;
  };
}
