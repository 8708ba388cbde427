import { useState } from 'react';
import { currentLang } from '@/lib/texts/translate';
import { errorInfo } from '@/ui/errors';

/** Holds the only error of a form, with its place and its text. Editing a field clears only that field's error. */
export function useFormError<At extends string>() {
  const [error, setError] = useState<{ at: At; text: string } | null>(null);
  return {
    error,
    setError,
    textAt: (at: At) => (error?.at === at ? error.text : undefined),
    edited: (at: At) => setError((shown) => (shown?.at === at ? null : shown)),
  };
}

/** Returns the service's own explanation of a failure. If there is none, returns `otherwise` or a general text. */
export function failureWords(failure: unknown, otherwise?: string): string {
  const { known, title, text } = errorInfo(failure, currentLang());
  return known ? (otherwise ?? `${title}.`) : text;
}
