/*
 * Carries out a link that was opened for the app. Invitations and agent templates have their own
 * parsers and are tried first; other links go through `ROUTES`. Links to a conversation pass
 * through `goTo`, which holds them back until the workspace is ready and the settings have been
 * left. MCP, preview and module links are handed on at once.
 */
import { parseInviteLink } from '@/account/invite-link';
import { setPendingInvite } from '@/account/pending-invite';
import { requestTemplateInstall } from '@/agents/templates/pending-template';
import { parseAgentInstallLink } from '@/agents/templates/template';
import { noteStoppedWriting } from '@/lib/writing';
import { findGuideAgent } from '@/store/agents/agents';
import { openChannelIfKnown, openDmWithAgent } from '@/store/conversations/channels';
import { whenWorkspaceReady } from '@/store/session/deferred';
import { getState } from '@/store/state';
import { leaveSettings } from '@/ui/leave-settings';
import { notifyModulesChanged } from '@/ui/window-events';
import { followMcpLink } from './mcp-links';
import { followPreviewLink } from './preview-links';

/**
 * The note about writing is made as soon as the link arrives, not when the conversation opens.
 */
function goTo(open: () => unknown): void {
  noteStoppedWriting();
  whenWorkspaceReady(() => leaveSettings(() => void open()));
}

/**
 * The agents are read when this runs, which is after the wait in `goTo`. An id that belongs to no
 * agent opens nothing.
 */
const openDm = async (agentId: string | undefined) => {
  const agent = getState().agents.find((each) => each.id === agentId);
  if (agent) await openDmWithAgent(agent.id);
};

/** The actions for each kind of link. The first pattern that matches applies. Unknown links are ignored. */
const ROUTES: [RegExp, (found: string) => void][] = [
  [/^zavi-bolm:\/\/zavi\b/i, () => goTo(() => openDm(findGuideAgent(getState().agents)?.id))],
  [/^zavi-bolm:\/\/dm\/([\w-]+)/i, (id) => goTo(() => openDm(id))],
  [/^zavi-bolm:\/\/channel\/([\w-]+)/i, (id) => goTo(() => void openChannelIfKnown(id))],
  [/^(zavi-bolm:\/\/mcp\/.*)/i, (link) => void followMcpLink(link)],
  [/^(zavi-bolm:\/\/preview\/.*)/i, (link) => void followPreviewLink(link)],
  [/^zavi-bolm:\/\/modules\//i, notifyModulesChanged],
];

export function followDeepLink(link: string): void {
  const invitation = parseInviteLink(link);
  if (invitation) {
    void setPendingInvite(invitation);
    return;
  }
  const template = parseAgentInstallLink(link);
  if (template) {
    requestTemplateInstall(template);
    return;
  }
  for (const [pattern, act] of ROUTES) {
    const found = pattern.exec(link);
    if (found) {
      act(found[1] ?? '');
      return;
    }
  }
}
