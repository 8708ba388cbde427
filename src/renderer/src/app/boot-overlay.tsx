import { useEffect, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { loadWorkspace } from '@/store/workspace';
import { AgentAvatar } from '@/ui/agent-avatar';
import './boot-overlay.css';

const SLOW_MS = 2000;
const LEAVE_MS = 280;

export const isLoadFailed = (state: {
  phase: string;
  loading: boolean;
  loadError: { isAuth: boolean } | null;
  channels: unknown[];
}) =>
  state.phase === 'ready' &&
  !state.loading &&
  state.loadError !== null &&
  !state.loadError.isAuth &&
  state.channels.length === 0;

/** Covers the window until the workspace stands, and says so when that takes long or fails. */
export function BootOverlay() {
  const failed = useStore(isLoadFailed);
  const loaded = useStore((state) => state.phase === 'ready' && !state.loading);
  const offline = useStore((state) => state.loadError?.status === 0);
  const done = loaded && !failed;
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
            <button type="button" className="boot-retry" onClick={() => void loadWorkspace()}>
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
