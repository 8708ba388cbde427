/*
 * Shows the progress of an update, then a card that offers the restart, or a row with an error.
 * The state from `useUpdaterState` goes through two hooks: one remembers what happened before the
 * current status, the other runs the timers of a restart. `UpdateBanner` combines both with the
 * postponed version from the page storage and picks at most one view. The overlay for a restart is
 * rendered separately from that view.
 */
import type { UpdateState } from '@shared/bolm-bridge';
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { useUpdaterState } from '@/app/version-policy/updater';
import { readStored, writeStored } from '@/lib/page-storage';
import { currentLang, translate } from '@/lib/texts/translate';
import { lastEditedField } from '@/lib/writing';
import { getBridge } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { leavePage } from '@/ui/leave-page';
import './update-banner.css';

const LATER_KEY = 'bolm.updateLater';
/**
 * The full progress row stays this long after a download before the card replaces it.
 */
const FINISHED_MS = 520;
const INSTALL_DELAY_MS = 450;
/**
 * This limit starts together with the install delay, so an installation has 29,550 ms before the
 * restart counts as failed.
 */
const RESTART_LIMIT_MS = 30_000;

const numberText = (value: number) => new Intl.NumberFormat(currentLang()).format(value);

/**
 * Counts a megabyte as 1,000,000 bytes and shows at least 1: 300,000 bytes round to 0 and become
 * 1, while 80,000,000 give 80.
 */
const formatMegabytes = (bytes: number): string => numberText(Math.max(1, Math.round(bytes / 1_000_000)));

/** Returns whether a download has just finished, and whether to show an error. Ignores errors before any download. */
function useUpdateProgress(updater: UpdateState | null) {
  // This is never set back while the banner is mounted. If a retry fails while it is still
  // checking, the error therefore appears again.
  const [sawDownload, setSawDownload] = useState(false);
  const [showError, setShowError] = useState(false);
  const [justFinished, setJustFinished] = useState(false);
  const previous = useRef<string | undefined>(undefined);
  useEffect(() => {
    const status = updater?.status;
    // The previous status must be read before it is overwritten. Only a change straight from
    // `downloading` to `ready` counts as just finished. An update that is ready from the start
    // shows its card at once.
    const before = previous.current;
    previous.current = status;
    if (status === 'downloading') setSawDownload(true);
    if (status === 'error' && sawDownload) setShowError(true);
    if (status === 'downloading' || status === 'checking' || status === 'ready') setShowError(false);
    if (status === 'ready' && before === 'downloading') setJustFinished(true);
  }, [updater, sawDownload]);
  useEffect(() => {
    if (!justFinished) return;
    const timer = setTimeout(() => setJustFinished(false), FINISHED_MS);
    return () => clearTimeout(timer);
  }, [justFinished]);
  return { showError, justFinished, hideError: () => setShowError(false) };
}

function useRestart(updater: UpdateState | null) {
  const [restarting, setRestarting] = useState(false);
  const [failed, setFailed] = useState(false);
  // The status `none` ends a restart without marking it as failed. The overlay goes away, and the
  // cleanup below cancels both timers.
  const cameBack = updater?.status === 'none';
  useEffect(() => {
    if (cameBack) setRestarting(false);
  }, [cameBack]);
  // Both timers belong to one attempt. When `restarting` becomes false or the banner is removed,
  // neither can fire any more.
  useEffect(() => {
    if (!restarting) return;
    const install = setTimeout(() => void getBridge()?.update?.install(), INSTALL_DELAY_MS);
    const limit = setTimeout(() => {
      setRestarting(false);
      setFailed(true);
    }, RESTART_LIMIT_MS);
    return () => {
      clearTimeout(install);
      clearTimeout(limit);
    };
  }, [restarting]);
  // `leavePage` runs the callback only once unsaved edits in the agent column are settled. Until
  // then there is no overlay and no timer, and an earlier failure stays visible.
  const restart = () =>
    leavePage(() => {
      setFailed(false);
      setRestarting(true);
    });
  return { restarting, failed, restart, forgive: () => setFailed(false) };
}

function ProgressRow({ updater }: { updater: UpdateState }) {
  const downloading = updater.status === 'downloading';
  // The row is also shown just after a download, when the status is already `ready`. It then reads
  // 100 and has no size. The bar's width is kept between 2 and 100 percent, so it is visible even
  // at 0.
  const percent = downloading ? (updater.percent ?? 0) : 100;
  // Rounding down keeps 99.9 at 99, so 100 doesn't appear before the download has reached it.
  const percentText = `${numberText(Math.floor(percent))} %`;
  const sizeText =
    downloading && updater.total
      ? translate('update.d1.size', {
          done: formatMegabytes(updater.transferred ?? 0),
          total: formatMegabytes(updater.total),
        })
      : null;
  const name = `${translate('update.d1.loading')} ${percentText}${sizeText ? `, ${sizeText}` : ''}`;
  return (
    <div
      className="update-row"
      role="status"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: keyboard users reach the size text by focus.
      tabIndex={0}
      aria-label={name}
      data-size={sizeText ? '' : undefined}
    >
      <AgentAvatar brand size={16} state="working" still />
      <span className="update-text">{translate('update.d1.loading')}</span>
      <span className="update-number">
        <span>{percentText}</span>
        {sizeText && <span className="update-size">{sizeText}</span>}
      </span>
      <span className="update-track" aria-hidden="true">
        <span style={{ width: `${Math.min(100, Math.max(2, percent))}%` }} />
      </span>
    </div>
  );
}

/** Shows the state of an update at the bottom of the sidebar. */
export function UpdateBanner() {
  const updater = useUpdaterState();
  const { showError, justFinished, hideError } = useUpdateProgress(updater);
  const { restarting, failed, restart, forgive } = useRestart(updater);
  // The storage is read once, on the first render. After that `postpone` keeps this state and the
  // storage in step.
  const [later, setLater] = useState(() => readStored(LATER_KEY));
  // This return has to come after the hooks, because React needs them to run in the same order on
  // each render.
  if (!updater) return null;
  const version = updater.version ?? '';

  // The stored value hides this version after a restart of the app, and the state hides it now.
  // The failure must be cleared too, since a failed restart shows the card even for a postponed
  // version. The clicked button disappears with the card, so the focus goes back to the field that
  // was edited last.
  const postpone = () => {
    writeStored(LATER_KEY, version);
    setLater(version);
    forgive();
    (lastEditedField() as HTMLElement | null)?.focus({ preventScroll: true });
  };
  const retry = () => {
    hideError();
    void getBridge()?.update?.check();
  };

  // The order matters. Just after a download the status is already `ready`, so the progress row
  // has to be tested before the card.
  const shown = () => {
    if (updater.status === 'downloading' || justFinished) return <ProgressRow updater={updater} />;
    if (updater.status === 'ready' && (later !== version || failed)) {
      return (
        <section className="update-card">
          <h2>
            <AgentAvatar brand size={18} still joy={1} joyDelay={180} />
            {translate('update.d1.readyTitle', { version })}
          </h2>
          <p>{translate(failed ? 'update.d1.restartFailed' : 'update.d1.readyText')}</p>
          <div className="update-actions">
            <Button size="sm" variant="primary" icon="refresh" disabled={restarting} onClick={restart}>
              {translate('update.restart')}
            </Button>
            <Button size="sm" variant="ghost" onClick={postpone}>
              {translate('update.d1.later')}
            </Button>
          </div>
        </section>
      );
    }
    if (showError && updater.status === 'error') {
      return (
        <div className="update-row" role="status">
          <Icon name="alert" size={14} />
          <span className="update-text">{translate('update.d1.failed')}</span>
          <Button size="sm" variant="ghost" icon="refresh" onClick={retry}>
            {translate('update.d1.retry')}
          </Button>
        </div>
      );
    }
    return null;
  };

  // The overlay depends only on `restarting`, so it stays if the view above changes. The portal
  // puts it into the body, outside the sidebar.
  return (
    <>
      {shown()}
      {restarting &&
        createPortal(
          <div
            className="boot"
            data-restart=""
            role="alertdialog"
            aria-live="assertive"
            aria-label={translate('update.d1.restarting')}
          >
            <AgentAvatar brand size={56} />
            <p className="boot-line" data-shown="">
              {translate('update.d1.restarting')}
            </p>
          </div>,
          document.body,
        )}
    </>
  );
}
