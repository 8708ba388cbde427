import { serviceNow } from '@shared/service-clock';
import { useEffect, useRef, useState } from 'react';
import { currentLang } from '@/lib/texts/translate';
import { useRunTraces } from '@/runs/run-trace-provider';
import { getBridge, useStore } from '@/store/state';
import { islandAgents } from './island-agents';

const COMPARE_EVERY_MS = 2000;

/** Reports the busy agents to the tray and the island. Renders nothing. */
export function IslandSync(): null {
  const traces = useRunTraces();
  const agents = useStore((state) => state.agents);
  const orgId = useStore((state) => state.contextOrgId);
  const [tick, setTick] = useState(0);
  const sent = useRef('');

  useEffect(() => {
    const timer = setInterval(() => setTick((count) => count + 1), COMPARE_EVERY_MS);
    return () => clearInterval(timer);
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: `tick` removes finished agents from the list after a while
  useEffect(() => {
    const overlay = getBridge()?.overlay;
    if (!overlay) return;
    const list = islandAgents(agents, traces, orgId, serviceNow(), currentLang());
    const text = JSON.stringify(list);
    if (text === sent.current) return;
    sent.current = text;
    overlay.islandAgents(list);
  }, [agents, traces, orgId, tick]);

  return null;
}
