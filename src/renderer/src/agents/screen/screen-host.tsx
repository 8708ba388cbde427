import { useEffect, useState } from 'react';
import { lazyView } from '@/ui/lazy-view';
import { onOpenScreen } from '../open-screen';

const ScreenDialog = lazyView(async () => (await import('./screen-dialog')).ScreenDialog);

/** Shows the screen that was asked for last. */
export function ScreenHost() {
  const [agentId, setAgentId] = useState<string | null>(null);
  useEffect(() => onOpenScreen(setAgentId), []);
  return agentId && <ScreenDialog key={agentId} agentId={agentId} onClose={() => setAgentId(null)} />;
}
