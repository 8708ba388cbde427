import { isGeneralChannelName } from '@/lib/channel-names';
import { withoutGuide } from '@/store/agents/agents';
import type { AppState } from '@/store/types';

export type SetupStepId = 'agent' | 'module' | 'channel' | 'team' | 'privacy';

/** Whether the steps that only the service can check are done; null for a step that isn't offered. */
export interface SetupLookups {
  module: boolean | null | 'loading';
  privacy: boolean | null | 'loading';
}

export interface SetupStep {
  id: SetupStepId;
  state: 'done' | 'next' | 'open';
}

type Workspace = Pick<AppState, 'agents' | 'channels' | 'humans' | 'contextOrgId'>;

/** Returns the steps that set up a workspace. Their state isn't stored, but derived from the workspace. */
export function setupSteps(workspace: Workspace, { module, privacy }: SetupLookups): SetupStep[] {
  const { agents, channels, humans, contextOrgId } = workspace;
  const topics = channels.filter(({ kind, name }) => kind === 'channel' && !isGeneralChannelName(name));
  const all: [SetupStepId, boolean | null | 'loading'][] = [
    ['agent', withoutGuide(agents).length > 0],
    ['module', module],
    ['channel', topics.length > 0],
    ['team', contextOrgId === null ? null : humans.length > 1],
    ['privacy', privacy],
  ];
  const steps = all.filter(([, done]) => typeof done === 'boolean');
  const next = steps.find(([, done]) => !done)?.[0];
  return steps.map(([id, done]) => ({ id, state: done ? 'done' : id === next ? 'next' : 'open' }));
}
