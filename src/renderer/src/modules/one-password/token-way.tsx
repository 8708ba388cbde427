/*
 * Shows four steps for connecting with a token: prepare a vault, create the access, paste the
 * token and try it out. The first two are settled by the person's own word, while the third
 * depends on the result that the hook in the parent reports. An accepted token also settles the
 * first two. The number of settled steps goes to the surrounding list, which uses it to move the
 * focus.
 */
import { ONE_PASSWORD_PAGES } from '@shared/one-password-pages';
import { Button } from 'bolm-ui/button';
import { Notice } from 'bolm-ui/notice';
import { TextField } from 'bolm-ui/text-field';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { openUrlExternally } from '@/rich-text/links';
import { getBridge } from '@/store/state';
import { looksExpired } from '@/ui/module-status';
import { OnePasswordProbe } from './probe';
import type { OnePasswordSetupProps } from './setup-props';
import { OnePasswordStep, OnePasswordSteps } from './step';
import type { TokenWay } from './use-token-way';

/**
 * Takes the place first and returns the click handler. The bridge is therefore looked up at the
 * moment of the click, not when the button is drawn.
 */
const open = (place: 'vaults' | 'serviceAccount') => () => {
  const link = getBridge()?.onePassword;
  // The bridge opens the place itself if it has a 1Password link. Otherwise the matching page is
  // opened as an ordinary external address, so the buttons also work where the app way is missing.
  if (link) void link.open(place);
  else openUrlExternally(ONE_PASSWORD_PAGES[place]);
};

interface TokenWayProps extends Pick<OnePasswordSetupProps, 'm' | 'disabled'> {
  /**
   * Comes from useTokenWay in the parent. A typed token therefore survives when this component is
   * removed, for example while the app way is selected.
   */
  way: TokenWay;
}

/** The steps that connect 1Password with a token, which also works while this computer is off. */
export function TokenWaySteps({ m, way, disabled }: TokenWayProps) {
  // Records that the person pressed "done" in the first two steps; nothing checks it. It lives in
  // this component, so both marks are lost when the person switches to the other way and back.
  const [settled, setSettled] = useState({ vault: false, access: false });
  // Decides just the placeholder of the field: it says that a token is kept, unless the last
  // check's error looks like an expired one. Saving an empty field depends on isStored alone.
  const keeps = way.isStored && !looksExpired(m.check?.error);
  // A working token shows that the vault and the access were set up, even if the person skipped
  // those buttons. Going straight to the third step raises the settled count from 0 to 3 at once,
  // and the focus then looks for a control in the fourth.
  const hasVault = way.accepted || settled.vault;
  // With just the vault marked, the list below is true, false, false, which counts as 1 settled
  // step. After acceptance it is 3, whatever was marked before.
  const hasAccess = way.accepted || settled.access;
  return (
    <OnePasswordSteps settled={[hasVault, hasAccess, way.accepted].filter(Boolean).length}>
      <OnePasswordStep
        n={1}
        title={translate('op.vault.title')}
        hint={translate('op.vault.text')}
        done={hasVault}
        check={translate('op.done')}
      >
        {!hasVault && (
          <div className="op-buttons">
            <Button iconEnd="external" onClick={open('vaults')}>
              {translate('op.vault.button')}
            </Button>
            <Button
              variant="ghost"
              icon="check"
              onClick={() => setSettled((now) => ({ ...now, vault: true }))}
            >
              {translate('op.done')}
            </Button>
          </div>
        )}
      </OnePasswordStep>
      <OnePasswordStep
        n={2}
        title={translate('op.sa.title')}
        hint={hasAccess ? undefined : translate('op.sa.text')}
        done={hasAccess}
        check={translate('op.done')}
      >
        {!hasAccess && (
          <>
            <dl className="mod-saved">
              {(['name', 'vault', 'right'] as const).map((fact) => (
                <div key={fact}>
                  <dt>{translate(`op.sa.${fact}`)}</dt>
                  <dd>{translate(`op.sa.${fact}Value`)}</dd>
                </div>
              ))}
            </dl>
            <p>{translate('op.sa.copy')}</p>
            <div className="op-buttons">
              <Button iconEnd="external" onClick={open('serviceAccount')}>
                {translate('op.sa.button')}
              </Button>
              <Button
                variant="ghost"
                icon="check"
                onClick={() => setSettled((now) => ({ ...now, access: true }))}
              >
                {translate('op.done')}
              </Button>
            </div>
          </>
        )}
      </OnePasswordStep>
      <OnePasswordStep
        n={3}
        title={translate('op.token.title')}
        hint={way.accepted ? undefined : translate('op.token.text')}
        done={way.accepted}
        check={translate('op.token.ok')}
      >
        {!way.accepted && (
          <>
            <TextField
              label={translate('op.token.label')}
              type="password"
              mono
              autoComplete="off"
              spellCheck={false}
              placeholder={keeps ? translate('op.token.kept') : 'ops_…'}
              value={way.token}
              onChange={(event) => way.setToken(event.target.value)}
            />
            {way.error && (
              <Notice tone="error" role="alert">
                {way.error}
              </Notice>
            )}
            <Button variant="primary" loading={way.busy} disabled={disabled} onClick={way.save}>
              {translate('op.token.button')}
            </Button>
          </>
        )}
      </OnePasswordStep>
      <OnePasswordStep n={4} title={translate('op.probe.title')} hint={translate('op.probe.text')}>
        {way.accepted && <OnePasswordProbe module={m.module_name} disabled={disabled} />}
      </OnePasswordStep>
    </OnePasswordSteps>
  );
}
