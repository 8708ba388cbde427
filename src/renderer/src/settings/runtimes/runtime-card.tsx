import { StatusChip } from 'bolm-ui/badge';
import { Button } from 'bolm-ui/button';
import { MenuItem } from 'bolm-ui/menu';
import { Notice } from 'bolm-ui/notice';
import { RuntimeLogo } from 'bolm-ui/runtime';
import { runtimeName } from 'bolm-ui/runtime-names';
import { Spinner } from 'bolm-ui/spinner';
import { type ReactNode, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { withoutGuide } from '@/store/agents/agents';
import { isRuntimeMissing } from '@/store/agents/runtimes';
import { useStore } from '@/store/state';
import { SettingsCard, SettingsRowMenu } from '@/ui/settings-rows';
import { DisconnectDialog } from './disconnect-dialog';
import { RuntimeAccountLine } from './runtime-account-line';
import { runtimeStateKey, runtimeStateTone } from './runtime-state';
import { RUNTIME_WORDS } from './runtime-words';
import type { RuntimeAccount } from './use-runtime-account';

interface RuntimeCardProps {
  runtime: 'claude_code' | 'codex';
  account: RuntimeAccount;
  /** The name of the person's plan. */
  plan?: string | null;
  /** Whether a sign-in is waiting for the person's next step. The button that starts one is then hidden. */
  awaits: boolean;
  onStart: () => void;
  /** Resolves to whether disconnecting worked. */
  onDisconnect: (purge: boolean) => Promise<boolean>;
  /** Shown below the heading while the account is connected. */
  connected?: ReactNode;
  /** Shown while the account is not connected: the steps that connect it. */
  steps: ReactNode;
  /** Another way to connect the account, opened from the menu. */
  alternative: (close: () => void) => ReactNode;
}

export function RuntimeCard(props: RuntimeCardProps) {
  const { runtime, account, plan, awaits, onStart, onDisconnect, connected, steps, alternative } = props;
  const { field, status, busy, failure, forgive, isStarting } = account;
  const agents = useStore(
    (state) => withoutGuide(state.agents).filter((one) => one.runtime === runtime).length,
  );
  const [altOpen, setAltOpen] = useState(false);
  const [asking, setAsking] = useState(false);
  /** Opens or closes the question before disconnecting. The question shows errors, but only its own. */
  const ask = (open: boolean) => {
    forgive();
    setAsking(open);
  };
  const words = RUNTIME_WORDS[field];
  const isMissing = isRuntimeMissing(status);
  const isOn = status?.state === 'connected';
  const isThere = status !== null && !isMissing;

  const body = () => {
    if (!status) {
      return (
        <p className="rt-hint">
          <Spinner size={14} label="" /> {translate('loading')}
        </p>
      );
    }
    if (isMissing) return <Notice icon="clock">{translate(words.unavailable)}</Notice>;
    if (isOn) return connected;
    return (
      <>
        {status.state === 'error' && status.error && <Notice tone="error">{status.error}</Notice>}
        {steps}
        {altOpen && alternative(() => setAltOpen(false))}
      </>
    );
  };
  const content = body();

  return (
    <SettingsCard className="rt-card">
      <div className="rt-head">
        <RuntimeLogo id={runtime} size={36} />
        <div className="rt-about">
          <h2>
            {runtimeName(runtime)}
            {isThere && (
              <StatusChip tone={runtimeStateTone(status.state)}>
                {translate(runtimeStateKey(field, status.state))}
              </StatusChip>
            )}
          </h2>
          {isThere && <p className="rt-line">{translate(words.by)}</p>}
          {isThere && (
            <RuntimeAccountLine email={isOn ? status.account?.email : null} plan={plan} agents={agents} />
          )}
        </div>
        {isThere && !isOn && !awaits && (
          <Button variant="primary" loading={isStarting} disabled={busy !== null} onClick={onStart}>
            {translate(isStarting ? words.states.starting : words.start)}
          </Button>
        )}
        {isThere && (
          <SettingsRowMenu label={translate('settings.accountMore', { name: translate(words.name) })}>
            {isOn ? (
              <MenuItem icon="plug" tone="danger" onSelect={() => ask(true)}>
                {translate('settings.claudeDisconnect')}
              </MenuItem>
            ) : (
              <MenuItem icon="edit" onSelect={() => setAltOpen(!altOpen)}>
                {translate(words.alternative)}
              </MenuItem>
            )}
          </SettingsRowMenu>
        )}
      </div>
      {(content || failure) && (
        <div className="rt-body">
          {content}
          {failure && (
            <Notice tone="error" role="alert">
              {failure}
            </Notice>
          )}
        </div>
      )}
      {asking && (
        <DisconnectDialog
          field={field}
          busy={busy === 'off'}
          error={failure}
          onClose={() => ask(false)}
          onConfirm={async (purge) => {
            if (await onDisconnect(purge)) ask(false);
          }}
        />
      )}
    </SettingsCard>
  );
}
