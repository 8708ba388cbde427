import { useEffect, useState } from 'react';
import type { ApiError } from '@/lib/api/api-error';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import type { AppState } from '@/store/types';
import { AgentAvatar } from '@/ui/agent-avatar';
import { loadSessionWork } from './load-session';
import './boot-overlay.css';

const retry = async () => (await loadSessionWork()).loadWorkspace();

const SLOW_MS = 2000;
const LEAVE_MS = 280;

/** Returns whether the error is anything but a refusal (4xx). The workspace itself shows refusals. */
const isUnanswered = ({ status }: ApiError) => status < 400 || status >= 500;

const isLoadFailed = ({ phase, loading, loadError, channels }: AppState) =>
  phase === 'ready' && !loading && loadError !== null && isUnanswered(loadError) && channels.length === 0;

interface BootOverlayProps {
  /** Whether the overlay must stay because there is nothing below it yet. */
  covering: boolean;
}

/** Covers the window until the workspace is ready, and shows a message if that takes long or fails. */
export function BootOverlay({ covering }: BootOverlayProps) {
  const failed = useStore(isLoadFailed);
  const loaded = useStore((state) => state.phase === 'ready' && !state.loading);
  const offline = useStore((state) => state.loadError?.status === 0);
  const done = loaded && !failed && !covering;
  const [slow, setSlow] = useState(false);
  const [leaving, setLeaving] = useState(false);
  const [gone, setGone] = useState(false);

  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), SLOW_MS);
    return () => clearTimeout(timer);
  }, []);

  useEffect(() => {
    if (!done) return;
    setLeaving(true);
    const timer = setTimeout(() => setGone(true), LEAVE_MS);
    return () => clearTimeout(timer);
  }, [done]);

  useEffect(() => {
    const marks = document.documentElement.dataset;
    if (gone) delete marks.boot;
    else marks.boot = leaving ? 'out' : 'on';
    return () => {
      delete marks.boot;
    };
  }, [leaving, gone]);

  // While the overlay offers a retry, neither the keyboard nor a screen reader may reach the workspace below. If a
  // later load fails, for example that of another organisation, the workspace itself shows the error.
  useEffect(() => {
    document.documentElement.toggleAttribute('data-boot-failed', failed && !gone);
    return () => document.documentElement.removeAttribute('data-boot-failed');
  }, [failed, gone]);

  if (gone) return null;
  return (
    <div
      className="boot"
      role="status"
      aria-label={translate('boot.d1.label')}
      aria-busy={!done && !failed}
      data-leaving={leaving || undefined}
    >
      <AgentAvatar brand size={56} />
      <p className="boot-line" data-shown={failed || (slow && !done) || undefined}>
        {failed ? (
          <>
            {translate(offline ? 'boot.d1.offline' : 'boot.d1.failed')}
            <span aria-hidden="true"> · </span>
            <button type="button" className="boot-retry" onClick={() => void retry()}>
              {translate('boot.d1.retry')}
            </button>
          </>
        ) : (
          translate('boot.d1.slow')
        )}
      </p>
    </div>
  );
}
