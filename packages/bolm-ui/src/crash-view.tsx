/*
 * Shows an error panel with the alert role, takes its wording from the kit's texts and leaves the
 * retry itself to the caller.
 */
import { Button } from './button';
import { EmptyState } from './empty-state';
import { useKitText } from './texts';

interface CrashViewProps {
  onRetry: () => void;
  /**
   * Only a non-empty detail is wrapped in a code element.
   */
  detail?: string;
}

/** Shown instead of a part of the page that failed to render. */
export function CrashView({ onRetry, detail }: CrashViewProps) {
  const say = useKitText();
  return (
    <EmptyState
      icon="alert"
      tone="error"
      role="alert"
      title={say('crashTitle')}
      detail={detail && <code className="bw-error-line">{detail}</code>}
      actions={
        <Button size="sm" icon="refresh" onClick={onRetry}>
          {say('retry')}
        </Button>
      }
    >
      {say('crashText')}
    </EmptyState>
  );
}
