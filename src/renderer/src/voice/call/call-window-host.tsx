/*
 * Ties the life of the call's separate window to this component and renders the call into it
 * through a portal. The window opens once the channel and the language are known, and its content
 * appears when the window reports that it is ready. Closing the window hangs up, and unmounting
 * the component closes the window.
 */
import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import { createPortal } from 'react-dom';
import { useStore } from '@/store/state';
import { type CallTarget, callKey, closeVoiceCall, getCallTarget, setCallController } from '../call-target';
import { useVoiceSettings } from '../voice-settings';
import { hangUp } from './call-controls';
import { offerCallSim } from './call-sim';
import {
  type CallWindow,
  closeCallWindow,
  openCallWindow,
  showCallWindow,
  sizeCallWindow,
} from './call-window';
import { VoiceCall } from './voice-call';

offerCallSim();

/** Opens the call's window and renders the running call into it. */
export function CallWindowHost({ target }: { target: CallTarget }) {
  const channel = useStore((state) => state.channels.find(({ id }) => id === target.channelId));
  const loading = useStore((state) => state.loading);
  const { language } = useVoiceSettings();
  const key = callKey(target);
  const [several, setSeveral] = useState({ key, yes: false });
  const [shown, setShown] = useState<CallWindow | null>(null);
  // The stored answer counts only for the call whose key it carries, so a new thread starts narrow
  // until it reports several agents itself.
  const wide = target.kind === 'meeting' || (target.kind === 'thread' && several.key === key && several.yes);
  const canShow = channel !== undefined && language !== null;
  const isGone = !channel && !loading;

  useEffect(() => {
    if (isGone) closeVoiceCall();
  }, [isGone]);

  // As an effect event, this reads the latest `wide` without being a dependency, so a change of
  // width doesn't close and reopen the window.
  const open = useEffectEvent(() =>
    openCallWindow(wide, setShown, () => {
      setShown(null);
      // If the call has already ended, there is no target left and nothing to hang up.
      if (getCallTarget()) hangUp();
    }),
  );
  // The window stays open when another call replaces this one, and then shows the new call.
  useEffect(() => {
    if (!canShow) return;
    const stop = open();
    if (!stop) closeVoiceCall();
    setCallController({ hangUp, show: showCallWindow });
    // React doesn't run the cleanup when the page itself is unloaded, so this event closes the
    // window then.
    window.addEventListener('pagehide', closeCallWindow);
    return () => {
      stop?.();
      setShown(null);
      setCallController(null);
      window.removeEventListener('pagehide', closeCallWindow);
      closeCallWindow();
    };
  }, [canShow]);

  useEffect(() => {
    if (shown) sizeCallWindow(wide);
  }, [shown, wide]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each new call brings the window to the front
  useEffect(() => {
    if (shown) showCallWindow();
  }, [shown, key]);

  const onMulti = useCallback((yes: boolean) => setSeveral({ key, yes }), [key]);
  if (!shown || !channel || !language) return null;
  return createPortal(
    <div className="call-page">
      <div className="call-drag" />
      <VoiceCall
        key={key}
        target={target}
        channel={channel}
        lang={language}
        view={shown.view}
        onMulti={onMulti}
      />
    </div>,
    shown.root,
  );
}
