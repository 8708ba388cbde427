/*
 * Shows a button that leads back to the previous side panel, with a label that names the
 * destination. The store decides whether there is such a panel, and the label follows from its
 * kind and, for an agent's panels, from the agent's name.
 */
import { cx } from 'bolm-ui/cx';
import { IconButton } from 'bolm-ui/icon-button';
import { type TextKey, translate } from '@/lib/texts/translate';
import { panelBack, previousPanel } from '@/store/panels';
import { useStore } from '@/store/state';
import type { PanelRef } from '@/store/types';
import { isMacPlatform } from './platform';

/**
 * Kinds whose label needs no name. Those that aren't listed are handled in `backLabel`.
 */
const OWN_LABELS: Partial<Record<PanelRef['kind'], TextKey>> = {
  thread: 'panel.backThread',
  run: 'panel.backRun',
  members: 'panel.backMembers',
};

function backLabel({ kind }: PanelRef, agentName: string | undefined): string {
  const own = OWN_LABELS[kind];
  if (own) return translate(own);
  if (kind === 'activity') return translate('panel.backActivity', { name: agentName ?? '' });
  // `agentName` is only looked up for `profile` and `activity`, so the other unlisted kinds get
  // the general label, as does the profile of an agent that isn't found.
  return agentName ? translate('panel.backProfile', { name: agentName }) : translate('panel.back');
}

/** Returns to the side panel from which the person opened the current one. */
export function PanelBackButton({ className }: { className?: string }) {
  const last = useStore(previousPanel);
  const agentName = useStore((state) =>
    last?.kind === 'profile' || last?.kind === 'activity'
      ? state.agents.find((agent) => agent.id === last.id)?.name
      : undefined,
  );
  // Has to come after both `useStore` calls, because React requires the same hooks on every
  // render.
  if (!last) return null;
  return (
    <IconButton
      icon="chevronLeft"
      size="sm"
      tipSide="bottom"
      label={backLabel(last, agentName)}
      shortcut={isMacPlatform() ? '⌘[' : 'Ctrl+['}
      className={cx('panel-back-btn', className)}
      onClick={() => panelBack()}
    />
  );
}
