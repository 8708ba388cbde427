/*
 * Turns a failed load into a notice in the person's language, with a retry button only where
 * `describeError` says that trying again makes sense.
 */
import { Button } from 'bolm-ui/button';
import { describeError } from 'bolm-ui/errors';
import { Notice } from 'bolm-ui/notice';
import { useEffect } from 'react';
import { currentLang, translate } from '@/lib/texts/translate';

interface ThreadLoadErrorProps {
  error: { status?: number; path?: string; message?: string };
  onRetry: () => void;
}

/** Shown below the thread's first message when its replies could not be loaded. */
export function ThreadLoadError({ error, onRetry }: ThreadLoadErrorProps) {
  const { kind, title, text, detail, retry } = describeError(error, currentLang());
  // Depends on the two values rather than on `error`, because the panel builds a new error object
  // on each render and would otherwise log the same failure again.
  useEffect(() => {
    if (detail) console.warn(`[ThreadLoadError] ${kind}: ${detail}`);
  }, [kind, detail]);
  const again = retry && (
    <Button size="sm" variant="ghost" icon="refresh" onClick={onRetry}>
      {translate('retry')}
    </Button>
  );
  return (
    <Notice tone="error" icon="alert" role="alert" action={again}>
      <b>{title}.</b> {text}
    </Notice>
  );
}
