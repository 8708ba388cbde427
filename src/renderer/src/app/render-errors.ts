import type { ErrorInfo } from 'react';

const report = (kind: 'caught' | 'uncaught', line: string) => (error: unknown, info: ErrorInfo) => {
  const componentStack = info.componentStack ?? undefined;
  console.error(line, error, componentStack);
  try {
    const message = error instanceof Error ? error.message : String(error);
    window.bolmBridge?.logRendererError({ kind, message, ...(componentStack && { componentStack }) });
  } catch {
    // A failure of the report must not cause another error in the page.
  }
};

export const renderErrorHooks = {
  onUncaughtError: report('uncaught', '[bolm] Absturz'),
  onCaughtError: report('caught', '[bolm] Ansicht abgefangen'),
};
