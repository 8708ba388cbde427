import { useCallback, useRef } from 'react';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { PaneEmpty, PaneSheet } from '@/ui/pane-rows';
import { agentPageParent, agentPageTitle } from './page-stack';
import { AGENT_PAGE_VIEWS } from './page-views';

export interface Place {
  /** The ids of the pages from the overview to the visible one. */
  stack: string[];
  direction: 'forward' | 'back';
  /** Changes with every request to open the column, even if it is for the same page. */
  request: number;
}

interface PageFrameProps {
  agent: Agent;
  place: Place;
  onBack: () => void;
  onClose: () => void;
}

/** Returns a `ref` for the visible page. When the person goes back to a page, it is scrolled as they left it. */
function useScrollMemory(key: string, direction: Place['direction']) {
  const tops = useRef<Record<string, number>>({});
  return useCallback(
    (page: HTMLElement | null) => {
      const box = () => page?.querySelector('.ap-scroll');
      if (direction === 'back') box()?.scrollTo(0, tops.current[key] ?? 0);
      return () => {
        tops.current[key] = box()?.scrollTop ?? 0;
      };
    },
    [key, direction],
  );
}

/** Shows the visible page below its title and a back button. */
export function PageFrame({ agent, place: { stack, direction, request }, onBack, onClose }: PageFrameProps) {
  const page = stack.at(-1)!;
  // Changes when a page is opened again, so that it starts with a new state.
  const key = `${request} ${page} ${stack.length}`;
  const scrollMemory = useScrollMemory(key, direction);
  const title = agentPageTitle(page);
  const parent = agentPageParent(page);
  const parentTitle = parent && agentPageTitle(parent);
  const View = AGENT_PAGE_VIEWS[page as keyof typeof AGENT_PAGE_VIEWS];
  const body = (
    <div ref={scrollMemory} className="ap-body" data-from={direction} key={key}>
      {View ? <View agent={agent} /> : title && <PaneEmpty title={translate('later.title')} />}
    </div>
  );
  // The overview has its own header.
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
