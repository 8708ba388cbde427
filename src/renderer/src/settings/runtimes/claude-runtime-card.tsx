/*
 * Connects the account in two ways, by browser sign-in with a code or by a pasted token, and also
 * disconnects it. Every call to the service goes through run from useRuntimeAccount, under a key
 * that busy is compared with: the matching form shows progress, and both forms are disabled while
 * anything runs. The status decides whether the hint or the code form is shown.
 */
import { Button } from 'bolm-ui/button';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { openUrlExternally } from '@/rich-text/links';
import { CodedText } from './coded-text';
import { RuntimeCard } from './runtime-card';
import { SecretForm } from './secret-form';
import { useRuntimeAccount } from './use-runtime-account';

/** Connects an Anthropic account. The person signs in in the browser and enters a code, or pastes a token. */
export function ClaudeRuntimeCard() {
  const account = useRuntimeAccount('claude');
  const { status, busy, run } = account;
  const [startedUrl, setStartedUrl] = useState<string | null>(null);
  const isAwaiting = status?.state === 'awaiting_code';
  // The address from the last start on this card comes first; the one in the status lets the
  // sign-in page be reopened after the card was mounted anew.
  const url = startedUrl ?? status?.auth_url;

  const start = async () => {
    const done = await run('start', (api) => api.claudeConnect());
    const address = done?.status?.auth_url;
    // Covers both a failed run and an answer without an address. In either case no browser page is
    // opened.
    if (!address) return;
    setStartedUrl(address);
    openUrlExternally(address);
  };

  return (
    <RuntimeCard
      runtime="claude_code"
      account={account}
      plan={status?.account?.subscription}
      awaits={isAwaiting}
      onStart={() => void start()}
      onDisconnect={async (purge) => {
        const done = await run('off', (api) => api.claudeDisconnect(purge).then(() => undefined));
        // Forgets the address after a successful disconnect. Otherwise it would keep hiding the
        // auth_url of a later status.
        if (done) setStartedUrl(null);
        return done !== null;
      }}
      steps={
        <>
          {isAwaiting ? (
            <SecretForm
              next
              label={translate('settings.claudeCode')}
              placeholder={translate('settings.claudeCodePlaceholder')}
              submit={translate('settings.claudeCodeSubmit')}
              busy={busy === 'code'}
              disabled={busy !== null}
              beside={
                url && (
                  <Button variant="ghost" iconEnd="external" onClick={() => openUrlExternally(url)}>
                    {translate('settings.claudeReopen')}
                  </Button>
                )
              }
              onSubmit={async (code) => (await run('code', (api) => api.claudeSubmitCode(code))) !== null}
            />
          ) : (
            <p className="rt-hint">{translate('settings.claudeStartHint')}</p>
          )}
          <p className="rt-fine">{translate('rt.claudeFine')}</p>
        </>
      }
      alternative={(close) => (
        <SecretForm
          label={translate('settings.claudeAlt')}
          placeholder={translate('settings.claudeTokenPlaceholder')}
          hint={<CodedText>{translate('settings.claudeAltHint')}</CodedText>}
          submit={translate('settings.claudeTokenSubmit')}
          busy={busy === 'token'}
          disabled={busy !== null}
          onSubmit={async (token) => {
            const done = await run('token', (api) => api.claudeSubmitToken(token));
            // The token form closes only on success, so after a failure it remains open for
            // another try.
            if (done) close();
            return done !== null;
          }}
        />
      )}
    />
  );
}
