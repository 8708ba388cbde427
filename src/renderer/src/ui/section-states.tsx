/*
 * Covers the states in which a section or the whole workspace has nothing to show: empty, failed
 * or without a channel. The components pass their props on to the shared EmptyState and ErrorState
 * and fix size, icon or label themselves. Retries come from the caller for a section, but reload
 * the workspace for the main area. When the session is refused, the way out is a logout that goes
 * through leavePage.
 */
import { Button } from 'bolm-ui/button';
import { EmptyState } from 'bolm-ui/empty-state';
import { ErrorState } from 'bolm-ui/error-state';
import { Icon } from 'bolm-ui/icon';
import type { IconName } from 'bolm-ui/icon-names';
import type { ReactNode } from 'react';
import type { ApiError } from '@/lib/api/api-error';
import { translate } from '@/lib/texts/translate';
import { loadWorkspace } from '@/store/session/workspace';
import { getBridge } from '@/store/state';
import { leavePage } from './leave-page';
import { useRetryOnReconnect } from './use-retry-on-reconnect';

interface SectionEmptyProps {
  icon?: IconName;
  title: ReactNode;
  children?: ReactNode;
  actions?: ReactNode;
  /** There are entries, but a filter hides them. */
  filtered?: boolean;
}

/**
 * The icon prop is left out entirely when no name is given, as spreading null adds nothing. Size
 * and kind follow the spread, so a caller can't override them.
 */
export function SectionEmpty({ icon, filtered, ...rest }: SectionEmptyProps) {
  return (
    <EmptyState
      {...rest}
      size="section"
      kind={filtered ? 'filtered' : 'empty'}
      {...(icon ? { icon: <Icon name={icon} size={16} /> } : null)}
    />
  );
}

interface SectionErrorProps {
  error: unknown;
  title?: ReactNode;
  unavailableTitle?: ReactNode;
  onRetry?: () => void;
  retrying?: boolean;
  actions?: ReactNode;
}

/**
 * The same onRetry serves the button and the hook, so it has to cope with being called without a
 * click.
 */
export function SectionError(props: SectionErrorProps) {
  useRetryOnReconnect(props.error, props.onRetry);
  return <ErrorState {...props} size="section" retryLabel={translate('retry')} />;
}

interface NoChannelStateProps {
  title: ReactNode;
  children?: ReactNode;
  actions?: ReactNode;
}

export const NoChannelState = (props: NoChannelStateProps) => <EmptyState {...props} icon="hash" />;

/**
 * The logout is handed over as a callback, so leavePage decides when it runs. Without a bridge it
 * does nothing.
 */
export const signInAgain = (): void => leavePage(() => void getBridge()?.logout());

/** Shown if the service no longer accepts the session, because a retry would fail again. */
export const SignInAgain = () => (
  <Button size="sm" variant="primary" onClick={signInAgain}>
    {translate('error.authAction')}
  </Button>
);

/** Shown instead of the main area if the workspace failed to load. */
export function WorkspaceErrorState({ error }: { error: ApiError }) {
  return (
    <ErrorState
      error={error}
      retryLabel={translate('retry')}
      onRetry={() => void loadWorkspace()}
      actions={error.isAuth && <SignInAgain />}
    />
  );
}
