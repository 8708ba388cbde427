import { type RefObject, useEffect, useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react';
import { getBridge } from '@/store/state';
import { useCallTarget } from './call-target';
import { Dictation, type DictationCallbacks, type DictationView } from './dictation';
import { registerDictationComposer } from './dictation-composers';

export interface DictationControls extends DictationView {
  active: boolean;
  toggle: () => void;
  cancel: () => void;
  retry: () => void;
  /** Ends the recording. With `discard`, words that haven't arrived yet are dropped. */
  detach: (discard?: boolean) => void;
  /** Must be called when the person has typed. Words that arrive later then continue the text in the field. */
  rebase: () => void;
}

export interface DictationOptions extends Omit<DictationCallbacks, 'onLevel'> {
  root: RefObject<HTMLElement | null>;
  /** Receives the loudness as the CSS variable `--level`, from 0 to 1. */
  wave: RefObject<HTMLElement | null>;
}

/** Adds dictation to a composer, with keyboard shortcuts that work on the whole page. */
export function useDictation(host: DictationOptions): DictationControls {
  const latest = useRef(host);
  useLayoutEffect(() => {
    latest.current = host;
  });
  const [dictation] = useState(
    () =>
      new Dictation({
        onStart: () => latest.current.onStart(),
        onText: (...text) => latest.current.onText(...text),
        onCancel: () => latest.current.onCancel(),
        onNotice: (notice) => latest.current.onNotice(notice),
        onDone: (hasText) => latest.current.onDone(hasText),
        onLevel: (level) => latest.current.wave.current?.style.setProperty('--level', level.toFixed(2)),
      }),
  );
  const view = useSyncExternalStore(dictation.subscribe, dictation.view);
  const active = view.phase !== 'idle';
  const inCall = useCallTarget() !== null;
  useEffect(() => {
    if (inCall) dictation.leave();
  }, [inCall, dictation]);

  useEffect(() => {
    const check = () => void dictation.recheck();
    check();
    window.addEventListener('online', check);
    window.addEventListener('offline', check);
    const ends = [
      registerDictationComposer({
        root: () => latest.current.root.current,
        active: dictation.hasKeys,
        toggle: () => dictation.toggle(),
        cancel: () => dictation.cancel(),
      }),
      getBridge()?.voice.onEvent((event) => {
        if (event.type === 'interrupt') void dictation.stop('background');
        else dictation.deafen(event.on);
      }),
    ];
    return () => {
      window.removeEventListener('online', check);
      window.removeEventListener('offline', check);
      for (const end of ends) end?.();
      dictation.drop();
    };
  }, [dictation]);

  return {
    ...view,
    active,
    toggle: () => dictation.toggle(),
    cancel: () => dictation.cancel(),
    retry: () => dictation.retry(),
    detach: (discard) => (discard ? dictation.drop() : void dictation.stop('stopped')),
    rebase: () => dictation.rebase(),
  };
}
