import { useEffect, useState } from 'react';
import { lazyView } from '@/ui/lazy-view';
import { onOpenScreen } from '../open-screen';

const ScreenDialog = lazyView(async () => (await import('./screen-dialog')).ScreenDialog);

/** Shows the dialog for the agent's screen that was last opened. */
export function ScreenHost() {
  const [agentId, setAgentId] = useState<string | null>(null);
  useEffect(() => onOpenScreen(setAgentId), []);
  return agentId && <ScreenDialog key={agentId} agentId={agentId} onClose={() => setAgentId(null)} />;
}
