import { Button } from './button';
import { EmptyState } from './empty-state';
import { useKitText } from './texts';

interface CrashViewProps {
  onRetry: () => void;
  title?: string;
  text?: string;
  retryLabel?: string;
  detail?: string;
  className?: string;
}

/** Stands where a part of the page failed to draw. */
export function CrashView({ onRetry, title, text, retryLabel, detail, className }: CrashViewProps) {
  const say = useKitText();
  return (
    <EmptyState
      className={className}
      icon="alert"
      tone="error"
      role="alert"
      title={title ?? say('crashTitle')}
      detail={detail && <code className="bw-error-line">{detail}</code>}
      actions={
        <Button size="sm" icon="refresh" onClick={onRetry}>
          {retryLabel ?? say('retry')}
        </Button>
      }
    >
      {text ?? say('crashText')}
    </EmptyState>
  );
}
