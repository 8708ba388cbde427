import { translate } from '@/lib/texts/translate';
import './dictation-texts';
import type { DictationBlock } from './dictation-block';

export interface DictationNotice {
  text: string;
  /** The page of the system settings that the notice offers to open. */
  settings?: 'microphone';
  retry?: boolean;
  /** Whether the recording was kept, so that a retry transcribes it again. */
  kept?: boolean;
}

/** Why a recording ended, apart from failures. "left": the person dictates in another composer, or started a call. */
export type DictationEnd = 'stopped' | 'max' | 'background' | 'interrupted' | 'left';

export const deniedNotice = (): DictationNotice => ({
  text: translate('dict.denied'),
  // On Linux, there is no page of the system settings to open.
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
