/*
 * Renders the step of the setup dialog that settles how a server authenticates. The components
 * hold no state: they read the form from `Setup` and send edits back through `change`, which
 * merges each patch into it. SignInStep picks the method to show and, below it, the key fields,
 * the client fields or a plain hint. A successful probe also sets the method in `useSetup`, so the
 * selection can move without a click.
 */
import { TextField } from 'bolm-ui/text-field';
import type { McpAuth, McpProbe } from '@/lib/records/mcp-servers';
import { translate } from '@/lib/texts/translate';
import { SegmentedControl } from '@/ui/segmented-control';
import { keepsKey, otherHeaders, type SetupForm } from './form';
import { Step } from './step';
import type { Setup } from './use-setup';

/**
 * Header names, keys and client IDs must stay exactly as typed, so the browser is asked neither to
 * fill them in nor to check their spelling.
 */
const plain = { autoComplete: 'off', spellCheck: false };

/**
 * A patch holds only the fields that differ. `useSetup` merges it into the newest form, so two
 * quick edits don't undo each other.
 */
interface FieldsProps {
  form: SetupForm;
  change: (patch: Partial<SetupForm>) => void;
}

interface KeyPairProps extends FieldsProps {
  label: string;
  focused: boolean;
  /**
   * Runs on Enter in the key field only; the header name field doesn't submit.
   */
  onEnter: () => void;
}

/** Fields for a header and its secret value. */
export const KeyPair = ({ form, change, label, focused, onEnter }: KeyPairProps) => (
  <div className="mcps-pair">
    <TextField
      {...plain}
      label={translate('mcp.headerName')}
      value={form.headerName}
      onChange={(event) => change({ headerName: event.target.value })}
    />
    <TextField
      {...plain}
      type="password"
      label={label}
      placeholder={keepsKey(form) ? translate('arm.keyKept') : 'Bearer sk-…'}
      data-autofocus={focused || undefined}
      value={form.key}
      onChange={(event) => change({ key: event.target.value })}
      onKeyDown={(event) => {
        if (event.key !== 'Enter') return;
        // Keeps the browser from also running its own action for Enter, such as submitting a
        // surrounding form.
        event.preventDefault();
        onEnter();
      }}
    />
  </div>
);

/**
 * Enter goes through the same `canSubmit` check as a submission needs, so it does nothing during a
 * save or a running probe. When reconnecting, the key field is marked for focus.
 */
function KeyFields({ setup: { mode, form, change, isLocal, canSubmit, submit } }: { setup: Setup }) {
  // The pair edits a single header. If a local server is stored with headers A, B and C,
  // `useSetup` puts A in the pair and B and C in `others`. Only names are listed here, without
  // their values.
  const others = isLocal ? otherHeaders(form).map(([name]) => name) : [];
  return (
    <>
      <KeyPair
        form={form}
        change={change}
        label={translate('arm.key')}
        focused={mode === 'reconnect'}
        onEnter={() => canSubmit && submit()}
      />
      {others.length > 0 && (
        <p className="mcps-hint">{translate('mcp.otherHeaders', { names: others.join(', ') })}</p>
      )}
      <p className="mcps-hint">{translate(isLocal ? 'arm.keyHint' : 'mcp.headerHint')}</p>
    </>
  );
}

/** Explains the sign-in in the browser, and has fields for a client ID that the person has registered themselves. */
export function ClientFields({ form, change, probe }: FieldsProps & { probe: McpProbe | null }) {
  // Only an explicit `false` counts. Without a probe, or with one that has no `oauth` part, the
  // value is undefined and the ordinary hint appears. `useSetup` opens the client fields on the
  // same condition.
  const isManual = probe?.oauth?.dcr === false;
  return (
    <>
      <p className="mcps-hint">{translate(isManual ? 'mcp.oauthManual' : 'arm.oauthHint')}</p>
      {!form.ownClient && (
        <button type="button" className="ar-inline" onClick={() => change({ ownClient: true })}>
          {translate('mcp.ownClient')}
        </button>
      )}
      {form.ownClient && (
        <>
          <div className="mcps-pair">
            <TextField
              {...plain}
              label={translate('mcp.clientId')}
              value={form.clientId}
              onChange={(event) => change({ clientId: event.target.value })}
            />
            <TextField
              {...plain}
              type="password"
              label={translate('mcp.clientSecret')}
              value={form.clientSecret}
              onChange={(event) => change({ clientSecret: event.target.value })}
            />
          </div>
          {probe?.redirect_uri && (
            <p className="mcps-hint">
              {translate('mcp.redirectHint')} <code>{probe.redirect_uri}</code>
            </p>
          )}
        </>
      )}
    </>
  );
}

export function SignInStep({ setup, n }: { setup: Setup; n: number }) {
  const { mode, form, change, isLocal, usable, probing, hasKey } = setup;
  // A new online server has to be probed before its method is known. Local servers and reconnects
  // pass no address to the probe, so waiting for a result would keep their step disabled for good.
  const isKnown = isLocal || mode === 'reconnect' || probing.probe !== null;
  const none = { value: 'none' as McpAuth, label: translate('arm.authNone') };
  const key = { value: 'header' as McpAuth, label: translate('arm.authKey') };
  const browser = { value: 'oauth' as McpAuth, label: translate('arm.authOauth') };
  // Local servers have no sign-in page.
  const auth = isLocal && form.auth === 'oauth' ? 'none' : form.auth;
  // The key is the only entry this step insists on: with `header` the step isn't done until
  // `hasKey` is true, while the other two methods complete it as soon as the server is usable and
  // known. Leaving `header` also empties the typed key, so it doesn't linger in the form behind
  // another method.
  return (
    <Step
      n={n}
      title={translate('mcp.authLabel')}
      aside={probing.probe && translate('arm.detected')}
      off={!usable || !isKnown}
      done={usable && isKnown && (auth !== 'header' || hasKey)}
    >
      {mode !== 'reconnect' && (
        <SegmentedControl
          label={translate('mcp.authLabel')}
          size="sm"
          value={auth}
          options={isLocal ? [none, key] : [browser, key, none]}
          onChange={(next) => change({ auth: next, ...(next !== 'header' && { key: '' }) })}
        />
      )}
      {auth === 'header' && <KeyFields setup={setup} />}
      {auth === 'oauth' && <ClientFields form={form} change={change} probe={probing.probe} />}
      {auth === 'none' && (
        <p className="mcps-hint">{translate(isLocal ? 'arm.authNoneLocal' : 'arm.authNoneRemote')}</p>
      )}
    </Step>
  );
}
