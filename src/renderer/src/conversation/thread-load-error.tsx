import { describeError } from 'bolm-ui/errors';
import { Notice } from 'bolm-ui/notice';
import { useEffect } from 'react';
import { currentLang } from '@/lib/texts/translate';

export interface ThreadLoadErrorProps {
  error: { status?: number; path?: string; message?: string };
}

/** The thread's first message is there, the answers could not be loaded. */
export function ThreadLoadError({ error }: ThreadLoadErrorProps) {
  const { kind, title, text, detail } = describeError(error, currentLang());
  useEffect(() => {
    if (detail) console.warn(`[ThreadLoadError] ${kind}: ${detail}`);
  }, [kind, detail]);
  return (
    <Notice tone="error" icon="alert" role="alert">
      <b>{title}.</b> {text}
    </Notice>
  );
}
