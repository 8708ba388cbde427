import type { IconName } from 'bolm-ui/icon-names';
import type { ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';
import { PaneNavRow } from '@/ui/pane-rows';
import { useCol } from '../column/column-context';
import { type AgentPageId, agentPageTitle } from '../column/page-stack';

interface PageRowProps {
  page: AgentPageId;
  icon: IconName;
  label?: string;
  value?: ReactNode;
  tone?: 'err';
  tour?: string;
}

/** A row that opens a page of the agent and shows the current setting from it. */
export function PageRow({ page, label = translate(agentPageTitle(page)!), ...row }: PageRowProps) {
  const { go } = useCol();
  return <PaneNavRow {...row} label={label} onClick={() => go(page)} />;
}
