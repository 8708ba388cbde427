/*
 * Shows who is signed in, a one-line summary of what the agents are doing, and the way to the
 * settings. The agents come in as a prop and go through summarizeAgents, while the store tells
 * whether that result can be shown yet. The avatar and the gear both call onSettings.
 */
import { IconButton } from 'bolm-ui/icon-button';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { HumanAvatar } from '@/ui/human-avatar';
import { useMyDisplayName } from '@/ui/people';
import { shortcutLabel } from '@/ui/platform';
import { summarizeAgents } from './sidebar-model';

interface SidebarFooterProps {
  /** All agents except the guide. */
  agents: readonly Agent[];
  onSettings: () => void;
}

export function SidebarFooter({ agents, onSettings }: SidebarFooterProps) {
  const name = useMyDisplayName();
  // Without a profile this is undefined, and the avatar has only the name to go by.
  const avatarUrl = useStore((state) => state.profile?.user.avatarUrl);
  // The agents aren't loaded yet, or failed to load.
  const unknown = useStore(
    ({ loading, loadError }) => loading || (loadError !== null && agents.length === 0),
  );
  // Worked out even while the agents are unknown. An empty list gives the "at rest" text, which
  // would be wrong then, so a non-breaking space is shown instead and keeps the line from
  // collapsing.
  const { state, text } = summarizeAgents(agents);
  return (
    <footer className="side-foot">
      <button type="button" className="d1-me" aria-label={translate('nav.account')} onClick={onSettings}>
        <HumanAvatar human={{ name, avatar_url: avatarUrl }} size={24} />
      </button>
      {/* Not atomic, so that a screen reader reads only the changed summary and not the name again. */}
      <div className="d1-me-who" role="status" aria-atomic={false} data-tour="watch">
        <strong>{name}</strong>
        <small data-status={state} title={unknown ? undefined : text}>
          {unknown ? '\u00a0' : text}
        </small>
      </div>
      <IconButton
        icon="settings"
        label={translate('nav.settings')}
        shortcut={shortcutLabel('⌘,')}
        data-tour="settings"
        onClick={onSettings}
      />
    </footer>
  );
}
