import { Notice } from 'bolm-ui/notice';
import type { RuntimeStatus } from '@/lib/records/runtimes';
import { translate } from '@/lib/texts/translate';
import { translateRich } from '@/ui/translate-rich';
import { CodedText } from './coded-text';
import { CodexDeviceLogin } from './codex-device-login';
import { RuntimeCard } from './runtime-card';
import { SecretForm } from './secret-form';
import { useLoginPoll } from './use-login-poll';
import { useRuntimeAccount } from './use-runtime-account';

const capitalizeFirst = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

const CodexNoPseudoNote = ({ status }: { status: RuntimeStatus | null }) =>
  status?.pseudonymization === 'unavailable' ? (
    <Notice tone="info">{translate('settings.codexNoPseudo')}</Notice>
  ) : null;

/**
 * Connects an OpenAI account. The person confirms a code on any device, or pastes the sign-in data of another computer.
 */
export function CodexRuntimeCard() {
  const account = useRuntimeAccount('codex');
  const { status, busy, isStarting, run } = account;
  const isAwaiting = status?.state === 'awaiting_login';
  const login = (isAwaiting && status.login) || null;
  const plan = status?.account?.subscription;
  useLoginPoll(isAwaiting);
  const start = () => void run('start', (api) => api.codexConnect());
  const note = <CodexNoPseudoNote status={status} />;

  return (
    <RuntimeCard
      runtime="codex"
      account={account}
      plan={plan && `ChatGPT ${capitalizeFirst(plan)}`}
      awaits={login !== null}
      onStart={start}
      onDisconnect={async (purge) => (await run('off', (api) => api.codexDisconnect(purge))) !== null}
      connected={status?.pseudonymization === 'unavailable' && note}
      steps={
        <>
          {login ? (
            <CodexDeviceLogin login={login} onRestart={start} restarting={busy === 'start'} />
          ) : (
            <p className="rt-hint">
              {translate(isStarting ? 'settings.codexStartingHint' : 'settings.codexStartHint')}
            </p>
          )}
          <p className="rt-fine">{translate('rt.codexFine')}</p>
          <Notice tone="info">{translateRich('settings.codexRequirement')}</Notice>
          {note}
        </>
      }
      alternative={(close) => (
        <SecretForm
          rows={4}
          label={translate('settings.codexAlt')}
          placeholder={'{ "tokens": { … } }'}
          hint={
            <>
              <CodedText>{translate('settings.codexAltHint')}</CodedText>
              <CodedText>{translate('settings.codexAltWarn')}</CodedText>
            </>
          }
          submit={translate('settings.codexAltSubmit')}
          busy={busy === 'json'}
          disabled={busy !== null}
          onSubmit={async (text) => {
            const done = await run('json', (api) => api.codexSubmitAuthJson(text));
            if (done) close();
            return done !== null;
          }}
        />
      )}
    />
  );
}
