/*
 * Shows errors to the person, either as a banner or as a short hint under a field. The banner
 * first decides whether there is anything to show, then has `./errors` split the error into main
 * text and detail, and lays these out differently for local errors and for another server's
 * answer. Both components render nothing without an error, so callers can pass their error state
 * unconditionally.
 */
import { Button } from 'bolm-ui/button';
import { cx } from 'bolm-ui/cx';
import { Disclosure } from 'bolm-ui/disclosure';
import { Notice } from 'bolm-ui/notice';
import type { ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';
import { errorParts, remoteErrorParts } from './errors';

interface ErrorBannerProps {
  /** The error or its text. */
  children: unknown;
  /** The text is the response of another server. Its raw form is collapsed. */
  remote?: boolean;
  lead?: ReactNode;
  action?: ReactNode;
  /** Shows a retry button instead of `action`. */
  onRetry?: () => void;
  className?: string;
}

export function ErrorBanner({ children, remote, lead, action, onRetry, className }: ErrorBannerProps) {
  if (children === null || children === undefined || children === false) return null;
  // An empty string means "no error" for a local text. A remote answer may be empty although the
  // request failed, so it still gets a banner.
  if (!remote && children === '') return null;
  const parts = remote ? remoteErrorParts(String(children)) : errorParts(children);
  const retry = onRetry && (
    <Button size="sm" variant="ghost" icon="refresh" onClick={onRetry}>
      {translate('retry')}
    </Button>
  );
  // Without `onRetry`, `retry` is undefined and `action` takes the slot.
  return (
    <Notice tone="error" icon="alert" role="alert" action={retry ?? action} className={className}>
      {remote ? (
        <span className="remote-err">
          {lead && <b>{lead} </b>}
          {parts.text}
          {parts.detail && (
            <Disclosure label={translate('conn.serverAnswer')}>
              <code className="bw-error-line">{parts.detail}</code>
            </Disclosure>
          )}
        </span>
      ) : (
        <>
          {lead} {parts.text}
          {parts.detail && <code className="bw-error-line form-error-detail">{parts.detail}</code>}
        </>
      )}
    </Notice>
  );
}

interface ErrorHintProps {
  children?: ReactNode;
  className?: string;
}

/** An error shown below a field. */
export function ErrorHint({ children, className }: ErrorHintProps) {
  // An empty string counts as no error too, so no empty alert stays in the page.
  if (!children) return null;
  return (
    <p className={cx('bw-hint', className)} data-tone="error" role="alert">
      {children}
    </p>
  );
}
