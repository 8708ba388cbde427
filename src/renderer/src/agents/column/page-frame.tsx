import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { PaneEmpty, PaneSheet } from '@/ui/pane-rows';
import { agentPageParent, agentPageTitle } from './page-stack';
import { AGENT_PAGE_VIEWS } from './page-views';

export interface Place {
  /** The overview first, the page on screen last. */
  stack: string[];
  direction: 'forward' | 'back';
  /** New with every request to see the agent, also for one that asks for the same page again. */
  request: number;
}

interface PageFrameProps {
  agent: Agent;
  place: Place;
  onBack: () => void;
  onClose: () => void;
}

/** The page on screen, under its title and the way back. */
export function PageFrame({ agent, place: { stack, direction, request }, onBack, onClose }: PageFrameProps) {
  const page = stack.at(-1)!;
  const title = agentPageTitle(page);
  const parent = agentPageParent(page);
  const parentTitle = parent && agentPageTitle(parent);
  const View = AGENT_PAGE_VIEWS[page as keyof typeof AGENT_PAGE_VIEWS];
  const body = (
    // Entered again, a page starts afresh.
    <div className="ap-body" data-from={direction} key={`${request} ${page} ${stack.length}`}>
      {View ? <View agent={agent} /> : title && <PaneEmpty title={translate('later.title')} />}
    </div>
  );
  // The overview has a head of its own.
  if (page === 'overview' && View) return body;
  return (
    <PaneSheet
      title={title ? translate(title) : ''}
      backLabel={translate('ac.backTo', { name: parentTitle ? translate(parentTitle) : agent.name })}
      onBack={page === 'overview' ? undefined : onBack}
      onClose={onClose}
    >
      {body}
    </PaneSheet>
  );
}
