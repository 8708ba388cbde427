import { announce } from 'bolm-ui/announce';
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import type { IconName } from 'bolm-ui/icon-names';
import { Spinner } from 'bolm-ui/spinner';
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react';
import { getReconnectAt, reconnectNow, subscribeReconnect } from '@/lib/api/live-socket';
import { translate } from '@/lib/texts/translate';
import { useTickingNow } from '@/runs/clock';
import { useSessionEnded } from '@/store/session/session-end';
import { loadWorkspace } from '@/store/session/workspace';
import { getBridge, useStore } from '@/store/state';
import { errorText } from '@/ui/errors';
import { hideNotifyOff, isNotifyOffHidden, useNotifyState } from '@/ui/notify-state';
import { SignInAgain } from '@/ui/section-states';
import './notice-bar.css';

const RESTORED_MS = 2600;

interface NoticeStripProps {
  icon: IconName;
  spin?: boolean;
  lead: string;
  text?: string;
  action?: ReactNode;
  onClose?: () => void;
  tone?: 'ok';
  conn?: ConnectionState;
}

type ConnectionState = 'offline' | 'retrying' | 'restored';

/**
 * The notices that were announced since the connection was restored or the person retried. They must not be announced
 * again in each channel, nor at each attempt to reconnect.
 */
const announced = new Set<string>();

function NoticeStrip({ icon, spin, lead, text = '', action, onClose, tone, conn }: NoticeStripProps) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the countdown in the text isn't read again
  useEffect(() => {
    if (announced.has(lead)) return;
    announced.add(lead);
    announce(`${lead} ${text}`);
  }, [lead]);
  return (
    <div className="notice-strip" data-tone={tone} data-conn={conn}>
      {spin ? <Spinner size={14} label="" /> : <Icon name={icon} size={16} />}
      <p>
        <b>{lead}</b> {text}
      </p>
      {action}
      {onClose && <IconButton size="sm" icon="x" label={translate('notice.close')} onClick={onClose} />}
    </div>
  );
}

/** True once the page has been connected to the service: before that, there is no connection to lose. */
let connectionWasLive = false;
/** True while a lost connection isn't restored. Changing the organisation also reconnects, but needs no notice. */
let connectionWasLost = false;

function useConnectionState(): ConnectionState | null {
  const conn = useStore((state) => state.conn);
  const [restored, setRestored] = useState(false);
  const sawLoss = useRef(false);
  // A layout effect, so that no frame without a notice appears between two notices.
  useLayoutEffect(() => {
    if (conn === 'offline') connectionWasLost = connectionWasLive;
    if (conn !== 'live') {
      sawLoss.current = connectionWasLost;
      return;
    }
    if (connectionWasLost) announced.clear();
    connectionWasLive = true;
    connectionWasLost = false;
    // A connection that was restored before this view was opened needs no notice: that may have been long ago.
    if (!sawLoss.current) return;
    sawLoss.current = false;
    setRestored(true);
    const timer = setTimeout(() => setRestored(false), RESTORED_MS);
    return () => {
      clearTimeout(timer);
      setRestored(false);
    };
  }, [conn]);
  if (conn === 'live') return restored ? 'restored' : null;
  if (conn === 'offline') return connectionWasLive ? 'offline' : null;
  return connectionWasLost ? 'retrying' : null;
}

function OfflineNotice() {
  const reconnectAt = useSyncExternalStore(subscribeReconnect, getReconnectAt);
  const now = useTickingNow(reconnectAt !== null);
  const seconds = reconnectAt === null ? 0 : Math.max(1, Math.ceil((reconnectAt - now) / 1000));
  return (
    <NoticeStrip
      icon="wifiOff"
      conn="offline"
      lead={translate('notice.offline')}
      text={seconds ? translate('notice.offlineIn', { s: seconds }) : translate('notice.offlineSub')}
      action={
        seconds > 0 && (
          <Button
            size="sm"
            onClick={() => {
              announced.clear();
              reconnectNow();
            }}
          >
            {translate('notice.retryNow')}
          </Button>
        )
      }
    />
  );
}

function ConnectionNotice({ state }: { state: ConnectionState }) {
  if (state === 'offline') return <OfflineNotice />;
  if (state === 'retrying') {
    return <NoticeStrip icon="wifiOff" spin conn={state} lead={translate('notice.retrying')} />;
  }
  return (
    <NoticeStrip
      icon="check"
      tone="ok"
      conn={state}
      lead={translate('notice.restored')}
      text={translate('notice.restoredSub')}
    />
  );
}

/** Shows at most one notice about the whole app, the most important first. */
export function NoticeBar() {
  const ended = useSessionEnded();
  const connection = useConnectionState();
  const loadError = useStore((state) => (state.loading || state.loadError?.isAuth ? null : state.loadError));
  const notify = useNotifyState();
  const [hidden, setHidden] = useState(isNotifyOffHidden);
  if (ended) return <NoticeStrip icon="alert" lead={translate('error.auth')} action={<SignInAgain />} />;
  if (connection) return <ConnectionNotice state={connection} />;
  if (loadError) {
    return (
      <NoticeStrip
        icon="alert"
        lead={translate('notice.loadError')}
        text={errorText(loadError)}
        action={
          <Button
            size="sm"
            icon="refresh"
            onClick={() => {
              announced.clear();
              void loadWorkspace();
            }}
          >
            {translate('notice.retry')}
          </Button>
        }
      />
    );
  }
  if (notify !== 'denied' || hidden) return null;
  return (
    <NoticeStrip
      icon="bellOff"
      lead={translate('notice.notifyOff')}
      text={translate('notice.notifyOffSub')}
      action={
        <Button size="sm" icon="external" onClick={() => void getBridge()?.openNotifySettings?.()}>
          {translate('notice.notifyOpen')}
        </Button>
      }
      onClose={() => {
        hideNotifyOff();
        setHidden(true);
      }}
    />
  );
}
