import { translate } from '@/lib/texts/translate';

/** Names the fields that others have changed meanwhile. To replace them all the same, the person saves once more. */
export const overtakenError = (names: readonly string[]): Error =>
  new Error(translate('edit.overtaken', { what: names.join(' · ') }));
