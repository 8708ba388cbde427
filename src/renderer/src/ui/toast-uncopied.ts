import { showToast } from 'bolm-ui/toast';
import { translate } from '@/lib/texts/translate';

const LONG_ENOUGH_TO_SELECT_MS = 20_000;

/** The system refused the clipboard: the text itself, to be selected by hand. */
export const toastUncopied = (text: string): void =>
  showToast({
    tone: 'error',
    title: translate('preview.copyFailed'),
    description: text,
    duration: LONG_ENOUGH_TO_SELECT_MS,
  });
