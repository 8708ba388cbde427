import { useEffect, useRef, useState } from 'react';
import type { McpProbe } from '@/lib/records/mcp-servers';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';

const TYPING_MS = 700;

interface Probing {
  probe: McpProbe | null;
  busy: boolean;
  error: string;
}

const NOTHING: Probing = { probe: null, busy: false, error: '' };

/** Lets the service check which server is at an address, once the person has stopped typing it. */
export function useProbe(address: string | null, onFound: (probe: McpProbe) => void, pause = TYPING_MS) {
  const [state, setState] = useState(NOTHING);
  const latest = useRef<string | null>(null);
  const found = useRef(onFound);
  found.current = onFound;

  const [ask] = useState(() => async (url: string) => {
    latest.current = url;
    setState({ ...NOTHING, busy: true });
    try {
      const probe = await getApi()!.probeMcpServer(url);
      if (latest.current !== url) return;
      setState({ ...NOTHING, probe });
      found.current(probe);
    } catch (failure) {
      if (latest.current === url) setState({ ...NOTHING, error: errorText(failure) });
    }
  });

  useEffect(() => {
    // Discards the result for the previous address.
    if (latest.current !== address) {
      latest.current = null;
      setState(NOTHING);
    }
    if (!address || latest.current === address) return;
    const timer = setTimeout(() => {
      // Enter may have started the check in the meantime.
      if (latest.current !== address) void ask(address);
    }, pause);
    return () => clearTimeout(timer);
  }, [address, ask, pause]);
  useEffect(
    () => () => {
      latest.current = null;
    },
    [],
  );

  return { ...state, probeNow: () => address && void ask(address) };
}
