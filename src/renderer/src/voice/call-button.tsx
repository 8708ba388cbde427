import { IconButton } from 'bolm-ui/icon-button';
import { translate } from '@/lib/texts/translate';
import './call-button-texts';
import { type CallTarget, isCallTarget, useCallTarget } from './call-target';
import { useVoiceCall } from './use-voice-call';

/** Starts a call, or shows it if it is already running. Hidden until the person's voice language is known. */
export function CallButton({ target, label }: { target: CallTarget; label: string }) {
  const call = useVoiceCall();
  const rootId = target.kind === 'thread' ? target.rootId : null;
  const running = isCallTarget(useCallTarget(), target.channelId, rootId);
  if (!call) return null;
  return (
    <IconButton
      icon="wave"
      label={running ? translate('voiceChat.backToCall') : label}
      active={running || undefined}
      tipSide="bottom"
      onClick={() => call(target)}
    />
  );
}
