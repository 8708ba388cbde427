/*
 * Turns whatever was thrown or received into text for the person. `errorInfo` classifies the error
 * through the UI kit, and the other local-error functions only arrange its result as one line, as
 * the main text or as text plus detail. Answers of other servers take a separate path through
 * `readRemoteError`.
 */
import { failureOf } from 'bolm-ui/error-state';
import { describeError, isStatusPhrase, readRemoteError } from 'bolm-ui/errors';
import { currentLang, type Lang } from '@/lib/texts/translate';

interface ErrorInfo {
  /** False for an unknown kind of error, which is described only by its own message. */
  known: boolean;
  title: string;
  text: string;
  detail: string;
  retry: boolean;
}

export function errorInfo(error: unknown, language: Lang): ErrorInfo {
  const failure = failureOf(error);
  const { kind, ...about } = describeError(failure, language);
  const said = failure.message ?? '';
  // An unknown error that says something of its own is shown in those words. If it is blank or
  // only a status phrase, the general description is used instead.
  if (kind === 'unknown' && said.trim() && !isStatusPhrase(said))
    return { known: false, title: '', text: said, detail: '', retry: true };
  return { known: true, ...about };
}

function errorLine(error: unknown, language: Lang): string {
  const { text, detail } = errorInfo(error, language);
  return detail ? `${text} (${detail})` : text;
}

/** Describes an error in one line, in the page's language. Most places use this. */
export const errorText = (error: unknown): string => errorLine(error, currentLang());

export const errorMainText = (error: unknown): string => errorInfo(error, currentLang()).text;

interface ErrorParts {
  text: string;
  detail: string;
}

/**
 * Puts the title before the text, so "Offline" and "Check the network." become "Offline. Check the
 * network."
 */
export function errorParts(error: unknown): ErrorParts {
  const { known, title, text, detail } = errorInfo(error, currentLang());
  return { text: known && title ? `${title}. ${text}` : text, detail };
}

export const remoteErrorParts = (answer: string | null | undefined): ErrorParts =>
  readRemoteError(answer ?? '', currentLang());
