import { translate } from '@/lib/texts/translate';
import { noteStoppedWriting } from '@/lib/writing';
import { openChannel, openDmWithAgent } from '@/store/conversations/channels';
import { openThreadById } from '@/store/conversations/threads';
import { requestComposerFocus } from '@/store/place/focus';
import { getBridge, getState } from '@/store/state';
import { leaveSettings } from '@/ui/leave-settings';
import { findAgent } from '@/ui/people';
import { closeVoiceCall, getCallTarget, openVoiceCall } from '../call-target';
import type { CallEngine } from './call-engine';
import { playUiSound } from './call-sounds';

/** How long a newly opened conversation needs until its composer can take the focus. */
const COMPOSER_MS = 60;

export function hangUp(): void {
  playUiSound('end');
  closeVoiceCall();
}

/** Returns the actions of the buttons in the call's window. */
export function callControls({ target, toggleMute, retry, tell }: CallEngine) {
  async function writeInstead(): Promise<void> {
    const { channelId } = target;
    const rootId = target.kind === 'thread' ? target.rootId : null;
    playUiSound('typing');
    noteStoppedWriting();
    leaveSettings(() => {
      openChannel(channelId);
      if (rootId) void openThreadById(channelId, rootId);
    });
    const voice = getBridge()?.voice;
    if (voice) await voice.focusCall('main').catch(() => {});
    else window.focus();
    setTimeout(() => requestComposerFocus(channelId, rootId), COMPOSER_MS);
  }

  /** Calls another agent. The running call continues until there is a conversation with that agent. */
  async function switchTo(agentId: string): Promise<void> {
    // Looked up before the request, because the agent may be deleted during it.
    const name = findAgent(getState().agents, agentId)?.name;
    const channelId = await openDmWithAgent(agentId);
    // The person has hung up or chosen another agent in the meantime.
    if (getCallTarget() !== target) return;
    if (channelId) return openVoiceCall({ kind: 'dm', channelId, agentId });
    tell(translate('callD1.switchFailed', { name }));
  }

  return {
    onMute: toggleMute,
    onRetry: retry,
    onEnd: hangUp,
    onWrite: () => void writeInstead(),
    onShowMain: () => void writeInstead(),
    onOpenSettings: () => void getBridge()?.voice.openSettings('microphone'),
    ...(target.kind !== 'meeting' && { onSwitch: (agentId: string) => void switchTo(agentId) }),
  };
}
