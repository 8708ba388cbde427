import { toApiError } from '@/lib/api/api-error';
import { translate } from '@/lib/texts/translate';
import { errorText } from '@/ui/errors';

/** Returns why a word could not be saved, for the line below its field. */
export const describeWordFailure = (failure: unknown): string =>
  toApiError(failure).status === 409 ? translate('privacy.termExists') : errorText(failure);
