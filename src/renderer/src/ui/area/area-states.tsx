/*
 * Builds what an area shows when it is empty or a load has failed: an empty state with the mascot,
 * a full-size failure and a bar above existing content. `ErrorFull` renders `AreaEmptyState` with
 * the error tone, so both share one layout, but the failure is an alert instead of a delayed
 * announcement. Its retry callback goes both to the button and to `useRetryOnReconnect`. Loading
 * again is left to the callbacks of the caller.
 */
import { announce } from 'bolm-ui/announce';
import { Button } from 'bolm-ui/button';
import type { CritterState } from 'bolm-ui/critter/poses';
import { EmptyState } from 'bolm-ui/empty-state';
import { failureOf } from 'bolm-ui/error-state';
import { Notice } from 'bolm-ui/notice';
import { type ReactNode, useEffect } from 'react';
import { translate } from '@/lib/texts/translate';
import { AgentAvatar } from '../agent-avatar';
import { errorInfo } from '../errors';
import { useRetryOnReconnect } from '../use-retry-on-reconnect';
import './texts';

interface BrandCatProps {
  size?: number;
  state?: CritterState;
  joy?: unknown;
}

const JOY_DELAY_MS = 260;

export const BrandCat = ({ size = 44, state = 'idle', joy }: BrandCatProps) => (
  <AgentAvatar brand still size={size} state={state} joy={joy} joyDelay={joy ? JOY_DELAY_MS : 0} />
);

interface Action {
  label: string;
  onClick: () => void;
}

interface AreaEmptyStateProps {
  title: ReactNode;
  text?: ReactNode;
  sub?: ReactNode;
  primary?: Action;
  secondary?: Action;
  mood?: CritterState;
  joy?: unknown;
  /** Shown instead of the mascot. */
  cat?: ReactNode;
  catSize?: number;
  tone?: 'error';
}

/** The person counts as having stopped typing after this time. */
const TYPED_MS = 600;

/** Lets screen readers announce an empty result while the search field has the focus, which is far from the text. */
function useAnnounceNoResults(words: ReactNode[]) {
  // Nodes that aren't plain strings are left out. "No results" and "Nothing for xy" become "No
  // results. Nothing for xy". The effect depends on this string, because the array is new in each
  // render and would restart the timer each time.
  const said = words.filter((word) => typeof word === 'string').join('. ');
  useEffect(() => {
    if (!said || !document.activeElement?.matches('.ar-find input')) return;
    const rest = setTimeout(() => announce(said), TYPED_MS);
    // Typing on changes the text or removes the empty state, and either cancels the pending
    // announcement.
    return () => clearTimeout(rest);
  }, [said]);
}

export function AreaEmptyState(props: AreaEmptyStateProps) {
  const { title, text, sub, primary, secondary, mood = 'sleeping', joy, cat, catSize = 80, tone } = props;
  // An error is already announced as an alert.
  useAnnounceNoResults(tone ? [] : [title, text]);
  return (
    <EmptyState
      className="ar-empty-full"
      art={cat ?? <BrandCat size={catSize} state={mood} joy={joy} />}
      title={title}
      detail={sub}
      tone={tone}
      role={tone && 'alert'}
      actions={
        (primary || secondary) && (
          <>
            {primary && (
              <Button size="sm" onClick={primary.onClick}>
                {primary.label}
              </Button>
            )}
            {secondary && (
              <Button size="sm" variant="ghost" onClick={secondary.onClick}>
                {secondary.label}
              </Button>
            )}
          </>
        )
      }
    >
      {text}
    </EmptyState>
  );
}

/**
 * An empty detail also falls through to the message, because of `||`. The result is an empty
 * string if there is neither, and `ErrorFull` then logs nothing.
 */
const causeForLog = (cause: unknown): string =>
  errorInfo(cause, 'en').detail || (failureOf(cause).message ?? '');

interface ErrorFullProps {
  text: string;
  detail?: string;
  cause?: unknown;
  onRetry: () => void;
}

/** Shown instead of a page whose first load failed. */
export function ErrorFull({ text, detail, cause, onRetry }: ErrorFullProps) {
  useRetryOnReconnect(cause, onRetry);
  const logged = causeForLog(cause);
  // Depends on the two strings rather than on `cause`, so rendering again with an equal error
  // doesn't repeat the warning.
  useEffect(() => {
    if (logged) console.warn(`[ErrorFull] ${text}: ${logged}`);
  }, [text, logged]);
  return (
    <AreaEmptyState
      mood="error"
      tone="error"
      title={text.replace(/\.$/, '')}
      text={detail}
      primary={{ label: translate('ar.retry'), onClick: onRetry }}
    />
  );
}

interface AreaErrorBarProps {
  children: ReactNode;
  action?: string;
  onAction: () => void;
}

/** Shown above the existing content if reloading it or loading more has failed. */
export const AreaErrorBar = ({ children, action, onAction }: AreaErrorBarProps) => (
  <Notice
    tone="error"
    icon="alert"
    role="alert"
    className="ar-note-bar"
    action={
      <Button size="sm" onClick={onAction}>
        {action ?? translate('ar.retry')}
      </Button>
    }
  >
    {children}
  </Notice>
);
