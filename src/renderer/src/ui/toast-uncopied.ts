import { showToast } from 'bolm-ui/toast';
import { translate } from '@/lib/texts/translate';

const LONG_ENOUGH_TO_SELECT_MS = 20_000;

/** Shows a text that couldn't be copied to the clipboard, so that the person can select it themselves. */
export const toastUncopied = (text: string): void =>
  showToast({
    tone: 'error',
    title: translate('preview.copyFailed'),
    description: text,
    duration: LONG_ENOUGH_TO_SELECT_MS,
  });
