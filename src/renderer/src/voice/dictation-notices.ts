import { translate } from '@/lib/texts/translate';
import './dictation-texts';
import type { DictationBlock } from './dictation-block';

export interface DictationNotice {
  text: string;
  /** The system's settings for it may help. */
  settings?: 'microphone';
  retry?: boolean;
  /** What was said is still there to be tried again. */
  kept?: boolean;
}

/** Why a recording ended, other than by a failure; "left": the person speaks elsewhere. */
export type DictationEnd = 'stopped' | 'max' | 'background' | 'interrupted' | 'left';

export const deniedNotice = (): DictationNotice => ({
  text: translate('dict.denied'),
  // Linux has no such page to open.
  ...(document.documentElement.dataset.platform === 'linux' ? { retry: true } : { settings: 'microphone' }),
});

export const blockNotice = (block: DictationBlock): DictationNotice => {
  if (block === 'nomic') return { text: translate('dict.noMic') };
  return { text: translate(block === 'offline' ? 'dict.offline' : 'dict.failed'), retry: true };
};

export const failureNotice = (): DictationNotice => blockNotice(navigator.onLine ? 'server' : 'offline');

export function endNotice(end: DictationEnd, hasText: boolean): DictationNotice | null {
  switch (end) {
    case 'max':
      return { text: translate('dict.max') };
    case 'background':
      return { text: translate('voice.backgroundStopped') };
    case 'interrupted':
      return { text: translate('voice.interrupted') };
    case 'stopped':
      return hasText ? null : { text: translate('dict.nothing') };
    case 'left':
      return null;
  }
}
