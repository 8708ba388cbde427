import { translate } from '@/lib/texts/translate';
import { openChannel, openDmWithAgent } from '@/store/conversations/channels';
import { openThreadById } from '@/store/conversations/threads';
import { getBridge, getState } from '@/store/state';
import { leaveSettings } from '@/ui/leave-settings';
import { findAgent } from '@/ui/people';
import { closeVoiceCall, getCallTarget, openVoiceCall, requestComposerFocus } from '../call-target';
import type { CallEngine } from './call-engine';
import { playUiSound } from './call-sounds';

/** The composer of a place that is only just being opened. */
const COMPOSER_MS = 60;

export function hangUp(): void {
  playUiSound('end');
  closeVoiceCall();
}

/** What the buttons of a call do. */
export function callControls({ target, toggleMute, retry, tell }: CallEngine) {
  async function writeInstead(): Promise<void> {
    const { channelId } = target;
    const rootId = target.kind === 'thread' ? target.rootId : null;
    playUiSound('typing');
    leaveSettings(() => {
      openChannel(channelId);
      if (rootId) void openThreadById(channelId, rootId);
    });
    const voice = getBridge()?.voice;
    if (voice) await voice.focusCall('main').catch(() => {});
    else window.focus();
    setTimeout(() => requestComposerFocus(channelId, rootId), COMPOSER_MS);
  }

  /** The running call goes on until there really is a place for the new one. */
  async function switchTo(agentId: string): Promise<void> {
    const channelId = await openDmWithAgent(agentId);
    // Hung up meanwhile, or another agent was chosen.
    if (getCallTarget() !== target) return;
    if (channelId) return openVoiceCall({ kind: 'dm', channelId, agentId });
    tell(translate('callD1.switchFailed', { name: findAgent(getState().agents, agentId)?.name }));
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
