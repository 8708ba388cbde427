/*
 * Confines a crash to one area of the page. The content and the crash view are each wrapped in an
 * element with the area's class, so the area keeps its styles when one replaces the other.
 */
import { CrashView } from 'bolm-ui/crash-view';
import { cx } from 'bolm-ui/cx';
import type { ReactNode } from 'react';
import { ErrorBoundary } from './error-boundary';

interface AreaCrashProps {
  className?: string;
  error: unknown;
  onRetry: () => void;
}

/**
 * JavaScript can throw values of any type, so one that isn't an `Error` is shown as a string.
 */
export const AreaCrash = ({ className, error, onRetry }: AreaCrashProps) => (
  <div className={cx(className, 'area-crash')}>
    <CrashView onRetry={onRetry} detail={error instanceof Error ? error.message : String(error)} />
  </div>
);

interface AreaErrorBoundaryProps {
  /** The class of the area's element, which contains the content or the error. */
  className: string;
  resetKey?: string | null;
  children: ReactNode;
}

export const AreaErrorBoundary = ({ className, resetKey, children }: AreaErrorBoundaryProps) => (
  <ErrorBoundary
    resetKey={resetKey}
    fallback={(error, retry) => <AreaCrash className={className} error={error} onRetry={retry} />}
  >
    <div className={className}>{children}</div>
  </ErrorBoundary>
);
