import { useState } from 'react';
import { currentLang } from '@/lib/texts/translate';
import { errorInfo } from '@/ui/errors';

/** Holds a form's only error: its text and the field that it belongs to. Editing another field doesn't clear it. */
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
