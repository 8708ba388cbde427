/*
 * Ties the life of a `CallEngine` to a mounted component and shows the call in a window of its
 * own. `VoiceCall` creates and starts the engine in an effect and renders nothing until it is in
 * the state. Then `RunningCall` derives a model from it for `CallWidget`. A takeover, an interrupt
 * event and Escape all go through `hangUp`, while the effect's cleanup is what ends the engine
 * here.
 */
import { showToast } from 'bolm-ui/toast';
import { useEffect, useEffectEvent, useState } from 'react';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { getBridge } from '@/store/state';
import type { CallTarget } from '../call-target';
import type { VoiceLanguage } from '../voice-languages';
import { hangUp } from './call-controls';
import { CallEngine } from './call-engine';
import { useCallModel } from './call-model';
import { registerCall } from './call-registration';
import { CallWidget } from './widget/call-widget';

interface VoiceCallProps {
  target: CallTarget;
  channel: Channel;
  lang: VoiceLanguage;
  /** The call's own window. */
  view: Window;
  /** Reports whether several agents take part. */
  onMulti: (several: boolean) => void;
}

/** Starts a call when it is mounted, ends it when it is unmounted, and renders it. */
export function VoiceCall({ target, channel, lang, view, onMulti }: VoiceCallProps) {
  const [engine, setEngine] = useState<CallEngine | null>(null);
  // A call keeps the target and language that it began with.
  const begin = useEffectEvent(() => new CallEngine(target, lang));
  useEffect(() => {
    // Created in the effect and not during rendering, so each run of the effect has its own engine
    // and its cleanup ends exactly that one.
    const call = begin();
    call.start();
    setEngine(call);
    const endThere = registerCall(call.target, () => {
      showToast({ title: translate('voiceChat.takenOver'), tone: 'info' });
      hangUp();
    });
    // Without a bridge there are no events, and `endEvents` stays undefined.
    const endEvents = getBridge()?.voice.onEvent((event) => {
      if (event.type === 'interrupt') hangUp();
      else call.deafen(event.on);
    });
    return () => {
      call.end();
      endThere();
      endEvents?.();
    };
  }, []);
  return engine && <RunningCall engine={engine} channel={channel} view={view} onMulti={onMulti} />;
}

function RunningCall({
  engine,
  channel,
  view,
  onMulti,
}: Pick<VoiceCallProps, 'channel' | 'view' | 'onMulti'> & { engine: CallEngine }) {
  const { windowTitle, ...model } = useCallModel(engine, channel);
  const { label, group } = model;
  useEffect(() => {
    // The call's window has its own document, so the title and the language have to be set there
    // too.
    view.document.title = windowTitle;
    view.document.documentElement.lang = document.documentElement.lang;
  }, [view, windowTitle]);
  useEffect(() => onMulti(group), [onMulti, group]);
  useEffect(() => {
    const pressed = (event: KeyboardEvent) => {
      // An Escape that another handler has dealt with, or that belongs to an input method, doesn't
      // end the call. The open switch menu stops the event before it gets to the window.
      if (event.key === 'Escape' && !event.defaultPrevented && !event.isComposing) hangUp();
    };
    view.addEventListener('keydown', pressed);
    return () => view.removeEventListener('keydown', pressed);
  }, [view]);
  return (
    <section className="call-place" aria-label={label}>
      <CallWidget view={model} />
    </section>
  );
}
