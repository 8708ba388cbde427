import { useState } from 'react';
import { currentLang } from '@/lib/texts/translate';
import { errorInfo } from '@/ui/errors';

/** A form's one error: where it stands and what it says. Editing a field clears only its own. */
export function useFormError<At extends string>() {
  const [error, setError] = useState<{ at: At; text: string } | null>(null);
  return {
    error,
    setError,
    textAt: (at: At) => (error?.at === at ? error.text : undefined),
    edited: (at: At) => setError((shown) => (shown?.at === at ? null : shown)),
  };
}

/** The service's own words for a refusal, or else `otherwise`: what a status is called says nothing to a person. */
export function failureWords(failure: unknown, otherwise?: string): string {
  const { known, title, text } = errorInfo(failure, currentLang());
  return known ? (otherwise ?? `${title}.`) : text;
}
