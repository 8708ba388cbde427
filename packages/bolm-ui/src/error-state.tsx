/*
 * Shows any thrown value as an `EmptyState` with an alert role. The value is first reduced to a
 * `Failure`, then `describeError` supplies kind, title, text and detail in the kit's language, and
 * the props may replace the title or add actions.
 */
import type { ReactNode } from 'react';
import { Button } from './button';
import { EmptyState, type EmptyStateProps } from './empty-state';
import { describeError, type Failure, isStatusPhrase } from './errors';
import { useKitLanguage } from './language';
import { useKitText } from './texts';

interface ErrorStateProps extends Pick<EmptyStateProps, 'size' | 'className' | 'art'> {
  error: unknown;
  title?: ReactNode;
  /** Replaces `title` if the service doesn't offer the feature at all. */
  unavailableTitle?: ReactNode;
  /**
   * The retry button appears whenever this is given, whatever the kind of failure.
   */
  onRetry?: () => void;
  retrying?: boolean;
  retryLabel?: string;
  actions?: ReactNode;
}

/** Extracts the fields for `describeError` from any thrown value. */
export function failureOf(error: unknown): Failure {
  if (error === null || error === undefined) return {};
  // A thrown string still counts as a message: 'timed out' ends up as a timeout.
  if (typeof error !== 'object') return { message: String(error) };
  // The cast proves nothing, so each field is checked below and dropped if its type is wrong.
  const { status, message, path } = error as Record<string, unknown>;
  return {
    status: typeof status === 'number' ? status : undefined,
    message: typeof message === 'string' ? message : undefined,
    path: typeof path === 'string' ? path : undefined,
  };
}

export function ErrorState(props: ErrorStateProps) {
  const { error, title, unavailableTitle, onRetry, retrying, retryLabel, actions, ...frame } = props;
  const language = useKitLanguage();
  const text = useKitText();
  const failure = failureOf(error);
  const about = describeError(failure, language);
  const said = failure.message?.trim();
  // Prefers the service's own message, but only if the kind is unknown. A 409 with 'This handle is
  // taken' shows that sentence, while a 409 with 'Conflict' falls back to the general text.
  const own = about.kind === 'unknown' && said && !isStatusPhrase(said) && said;
  // Without `unavailableTitle`, a missing feature looks like any other error.
  const unavailable = about.kind === 'missing' && unavailableTitle !== undefined;
  return (
    <EmptyState
      {...frame}
      kind={unavailable ? 'unavailable' : 'empty'}
      icon={unavailable ? 'plug' : about.kind === 'network' ? 'wifiOff' : 'alert'}
      tone={unavailable ? undefined : 'error'}
      role="alert"
      title={unavailable ? unavailableTitle : (title ?? about.title)}
      detail={about.detail && <code className="bw-error-line">{about.detail}</code>}
      actions={
        (onRetry || actions) && (
          <>
            {actions}
            {onRetry && (
              <Button size="sm" icon="refresh" loading={retrying} onClick={onRetry}>
                {retryLabel ?? text('retry')}
              </Button>
            )}
          </>
        )
      }
    >
      {own || about.text}
    </EmptyState>
  );
}
