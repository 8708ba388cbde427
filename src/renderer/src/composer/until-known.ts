import { getApi } from '@/store/state';

/**
 * What the places hold as long as the service hasn't said who the person is. It goes with the session: whoever signs in
 * next gets none of it.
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
