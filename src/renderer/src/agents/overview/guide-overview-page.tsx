/*
 * Composes the guide's overview from the shared overview parts: head, current activity, actions,
 * and rows that lead to its memory and activity. Name and subtitle come from the translated texts,
 * and useAgentChat supplies the actions for writing and calling.
 */
import { MenuItem } from 'bolm-ui/menu';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { PaneGroup, PaneNavRow } from '@/ui/pane-rows';
import { useCol } from '../column/column-context';
import { AgentNowCard } from './now-card';
import { OverviewActions } from './overview-actions';
import { Hero, OverviewSheet } from './overview-head';
import { useAgentChat } from './use-agent-chat';
import './texts';

/** The overview of the guide. It offers no settings, because the guide is part of the app. */
export function GuideOverviewPage({ agent }: { agent: Agent }) {
  const { go } = useCol();
  // `call` may be absent, and the menu then has no entry for it; `write` is handed on in every
  // case.
  const chat = useAgentChat(agent);
  // Used for both the head and the actions, so that the two agree. The agent's own `name` isn't
  // read here.
  const name = translate('guide.name');
  return (
    <OverviewSheet agent={agent}>
      <Hero agent={agent} name={name} sub={translate('guide.sub')} size={52} />
      <AgentNowCard agent={agent} />
      <OverviewActions name={name} onWrite={chat.write}>
        {chat.call && (
          <MenuItem icon="phone" onSelect={chat.call}>
            {translate('ac.call')}
          </MenuItem>
        )}
      </OverviewActions>
      <p className="ap-lead">{translate('guide.profileIntro')}</p>
      <PaneGroup>
        <PaneNavRow icon="memory" label={translate('ac.page.memory')} onClick={() => go('memory')} />
        <PaneNavRow icon="history" label={translate('ac.page.activity')} onClick={() => go('activity')} />
      </PaneGroup>
    </OverviewSheet>
  );
}
