import { translate } from '@/lib/texts/translate';

/** Returns an error that names the fields others have changed in the meantime. Saving again overwrites them. */
export const conflictError = (names: readonly string[]): Error =>
  new Error(translate('edit.overtaken', { what: names.join(' · ') }));
