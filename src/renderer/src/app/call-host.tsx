import { useEffect } from 'react';
import { ErrorBoundary } from '@/ui/error-boundary';
import { lazyView } from '@/ui/lazy-view';
import { closeVoiceCall, useCallTarget } from '@/voice/call-target';

const CallWindowHost = lazyView(async () => (await import('@/voice/call/call-window-host')).CallWindowHost);

function EndCall() {
  useEffect(closeVoiceCall, []);
  return null;
}

/** Renders the current call. The call ends when the workspace closes, or if the call can't be rendered. */
export function CallHost() {
  const target = useCallTarget();
  useEffect(() => closeVoiceCall, []);
  return (
    target && (
      <ErrorBoundary fallback={() => <EndCall />}>
        <CallWindowHost target={target} />
      </ErrorBoundary>
    )
  );
}
