import type { RefObject } from 'react';

type DictationPhase = 'idle' | 'starting' | 'recording' | 'transcribing';
/** Why nothing can be dictated right now. */
export type DictationBlock = 'checking' | 'nomic' | 'offline' | 'server';

export interface DictationNotice {
  text: string;
  /** The system's settings for it may help. */
  settings?: 'microphone';
  retry?: boolean;
}

/** What a composer gives: where the words go, and what shows the level. */
export interface DictationHost {
  root: RefObject<HTMLElement | null>;
  /** Gets the style variable `--level`, from 0 to 1. */
  wave: RefObject<HTMLElement | null>;
  onStart: () => void;
  /** All that was said so far; so many characters at its end may still change. */
  onText: (text: string, unstable: number) => void;
  onCancel: () => void;
  onNotice: (notice: DictationNotice | null) => void;
  onDone: (hasText: boolean) => void;
}

export interface Dictation {
  phase: DictationPhase;
  active: boolean;
  block: DictationBlock | null;
  /** When recording began, in ms. */
  startedAt: number | null;
  toggle: () => void;
  cancel: () => void;
  /** Ends the recording; with `discard`, what was said is dropped too. */
  detach: (discard?: boolean) => void;
  /** Text that still comes continues behind what is in the field now. */
  rebase: () => void;
  recheck: () => Promise<DictationBlock | null>;
}

/** None: this app can't take speech down yet, and composers offer nothing. */
export const useDictation = (_host: DictationHost): Dictation | null => null;
