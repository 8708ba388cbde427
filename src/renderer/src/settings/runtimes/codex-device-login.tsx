/*
 * Guides the person through a device login: open an address, enter the code there, and wait while
 * a countdown runs. The end time is kept at module level, so it survives unmounting and later
 * status updates with the same code. When the countdown reaches zero, copying is disabled and a
 * button for a new code replaces the waiting line. A different code in the login then starts a new
 * countdown.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { Spinner } from 'bolm-ui/spinner';
import { StepNumber } from 'bolm-ui/step-number';
import { useCopied } from 'bolm-ui/tools/use-copied';
import { Tooltip } from 'bolm-ui/tooltip';
import type { RuntimeStatus } from '@/lib/records/runtimes';
import { translate } from '@/lib/texts/translate';
import { openUrlExternally } from '@/rich-text/links';
import { useTickingNow } from '@/runs/clock';
import { toastUncopied } from '@/ui/toast-uncopied';

/**
 * The login may be absent from a runtime's status, so the caller has to check for it before
 * rendering this component.
 */
type Login = NonNullable<RuntimeStatus['login']>;

const COPIED_MS = 1600;

/**
 * The service always sends a code's full lifetime, not the time left, so the time is counted from when the code was
 * first seen.
 */
let seen = { code: '', until: 0 };

export function expiryOf({ user_code: code, expires_in: seconds }: Login): number {
  // With 900 seconds first seen at 12:00, the end is 12:15, and the same code arriving again at
  // 12:05 with 900 doesn't move it. Only one code is remembered, so two logins shown in turn would
  // restart each other's time.
  if (seen.code !== code) seen = { code, until: Date.now() + Math.max(0, seconds) * 1000 };
  return seen.until;
}

function useSecondsLeft(login: Login): number {
  const until = expiryOf(login);
  // Rounds to whole seconds, which clockText relies on, and never goes below zero. With 0.4
  // seconds left the result is already 0, and the code counts as expired.
  return Math.max(0, Math.round((until - useTickingNow(true)) / 1000));
}

/**
 * 125 seconds become "2:05". There is no hour part, so 3600 seconds become "60:00".
 */
const clockText = (seconds: number) => `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;

/** Returns only the host and path of an address. */
export function shownAddress(address: string): string {
  // URL.parse returns null for an invalid address instead of throwing, and the text is then shown
  // unchanged. Query and fragment are left out, and one trailing slash is removed. This is for
  // display only; the button opens the full address.
  const url = URL.parse(address);
  return url ? (url.host + url.pathname).replace(/\/$/, '') : address;
}

interface CodexDeviceLoginProps {
  login: Login;
  onRestart: () => void;
  restarting: boolean;
}

export function CodexDeviceLogin({ login, onRestart, restarting }: CodexDeviceLoginProps) {
  const { user_code: code, verification_url: address } = login;
  const left = useSecondsLeft(login);
  const [copied, copy] = useCopied(() => toastUncopied(code), COPIED_MS);
  const isExpired = left === 0;
  return (
    <div className="rt-device">
      <ol>
        <li>
          <StepNumber n={1} />
          <span>{translate('settings.codexOpen')}</span>
          <Button iconEnd="external" onClick={() => openUrlExternally(address)}>
            {shownAddress(address)}
          </Button>
        </li>
        <li>
          <StepNumber n={2} />
          <span>{translate('settings.codexEnter')}</span>
          <span className="rt-code">
            <output aria-label={translate('settings.codexCode')} data-expired={isExpired || undefined}>
              {code}
            </output>
            <Button
              variant="ghost"
              icon={copied ? 'check' : 'copy'}
              disabled={isExpired}
              onClick={() => copy(code)}
            >
              {translate(copied ? 'settings.codexCopied' : 'settings.codexCopy')}
            </Button>
          </span>
        </li>
      </ol>
      {isExpired ? (
        <p className="rt-wait">
          <Icon name="clock" size={14} />
          {translate('settings.codexExpired')}
          <Button size="sm" loading={restarting} onClick={onRestart}>
            {translate('settings.codexNewCode')}
          </Button>
        </p>
      ) : (
        <p className="rt-wait">
          <Spinner size={14} label="" />
          <span role="status">{translate('settings.codexWaiting')}</span>
          <Tooltip label={translate('settings.codexValid')}>
            <span className="rt-timer">{translate('settings.codexValidFor', { time: clockText(left) })}</span>
          </Tooltip>
        </p>
      )}
      <p className="rt-hint">{translate('settings.codexAnyDevice')}</p>
    </div>
  );
}
