import { toApiError } from '@/lib/api/api-error';
import { translate } from '@/lib/texts/translate';
import { errorText } from '@/ui/errors';

/** Why a word could not be stored, for the line under its field. */
export const describeWordFailure = (failure: unknown): string =>
  toApiError(failure).status === 409 ? translate('privacy.termExists') : errorText(failure);
