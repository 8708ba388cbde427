/*
 * Renders the dialog that adds an MCP server, edits a local one, or signs in to an online one
 * again. `useSetup` holds the state, and its result is passed to each step as `setup`, so a change
 * in one step shows up in the others. The steps are numbered and appear together, except that a
 * new sign-in has no name step. While a sign-in is pending, a waiting view replaces them and the
 * footer offers a check instead of the submit button.
 */
import { Button } from 'bolm-ui/button';
import { TextField } from 'bolm-ui/text-field';
import { currentLang, translate } from '@/lib/texts/translate';
import { docsPageUrl } from '@/lib/web-links';
import { openUrlExternally } from '@/rich-text/links';
import { AreaDialog } from '@/ui/area/area-dialog';
import { CheckSignInButton } from '@/ui/check-sign-in-button';
import { useDiscardQuestion } from '@/ui/use-discard-question';
import { AddressStep } from './address-step';
import { PrivacyHint } from './privacy-hint';
import { SignInStep } from './sign-in-step';
import { NoteLine, Step } from './step';
import { TestStep } from './test-step';
import { type Setup, type SetupProps, useSetup } from './use-setup';
import '../texts';
import '@/modules/texts';
import './texts';
import './setup-dialog.css';

/**
 * The step stays off until the address is usable. The field may remain empty: the placeholder then
 * shows the name suggested by the probe, or else the host.
 */
function NameStep({ setup: { form, change, usable, probing, host } }: { setup: Setup }) {
  const label = translate('mcp.local.name');
  return (
    <Step n={2} title={label} off={!usable} done={usable && form.name.trim() !== ''}>
      <TextField
        label={label}
        quietLabel
        hint={translate('mcp.local.nameHint')}
        maxLength={80}
        placeholder={probing.probe?.suggested_name || host}
        value={form.name}
        onChange={(event) => change({ name: event.target.value })}
      />
    </Step>
  );
}

/**
 * Errors have to be shown here as well, because the steps aren't rendered while the sign-in is
 * pending.
 */
const Waiting = ({ setup: { signIn, note } }: { setup: Setup }) => (
  <div className="mcps-wait" role="status">
    <p className="arm-shimmer">{translate('mcp.waitTitle')}</p>
    <p>{translate('mcp.waitHint')}</p>
    <Button size="sm" onClick={signIn.reopen}>
      {translate('mcp.reopen')}
    </Button>
    {note && (
      <NoteLine tone="err" detail={note.detail}>
        {note.text}
      </NoteLine>
    )}
  </div>
);

/**
 * Online servers are handled first, because their label depends on the sign-in method and not on a
 * test. A new local server starts with `arm.testAdd` and changes to `arm.add` once `local.tested`
 * is set. While an added address has no target and isn't local, `arm.add` is shown.
 */
function submitLabel({ mode, form, isLocal, target, local }: Setup): string {
  if (target && !isLocal) {
    if (form.auth === 'oauth') return translate('mcp.connectBrowser');
    return translate(mode === 'reconnect' ? 'modmgr.reconnect' : 'mcp.connect');
  }
  if (mode === 'edit') return translate('mcp.local.save');
  return translate(local.tested || !isLocal ? 'arm.add' : 'arm.testAdd');
}

/**
 * Opens the guide in the current language, and jumps to the section on local servers if the
 * address is a local one.
 */
function Guide({ isLocal }: { isLocal: boolean }) {
  const address = docsPageUrl('mcp', currentLang(), isLocal ? '#local-servers' : '');
  return (
    <button type="button" className="ar-inline mcps-guide" onClick={() => openUrlExternally(address)}>
      {translate('mcp.local.docs')}
    </button>
  );
}

/**
 * Has one entry for each mode that `modeOf` can return. `as const` keeps the exact text keys in
 * the type instead of widening them to strings.
 */
const TITLES = { add: 'arm.mcpAdd', edit: 'arm.mcpEdit', reconnect: 'mcp.reconnectTitle' } as const;

/** The dialog that adds an MCP server by its address, edits a local one, or signs in to an online one again. */
export function McpServerSetupDialog(props: SetupProps) {
  const { server, onClose } = props;
  const setup = useSetup(props);
  const { mode, form, isLocal, target, signIn, host } = setup;
  // Guards only the dialog's own closing. Both Cancel buttons call `onClose` directly.
  const { leave, question } = useDiscardQuestion(setup.written);
  const title = translate(TITLES[mode], { name: server?.name ?? '' });
  // `isLocal` alone isn't enough: it can also be false while there is no target, and then neither
  // the privacy hint nor the browser icon applies.
  const isOnline = target !== null && !isLocal;
  // The number of the sign-in step; the test step gets the next one. Without the name step they
  // are 2 and 3, otherwise 3 and 4.
  const rest = mode === 'reconnect' ? 2 : 3;
  return (
    <AreaDialog
      label={title}
      title={title}
      asks
      onClose={() => leave(onClose)}
      foot={
        signIn.waiting ? (
          <>
            <span className="mcps-guide">
              {translate('arm.waitFoot', { name: form.name.trim() || host })}
            </span>
            <Button variant="ghost" onClick={onClose}>
              {translate('cancel')}
            </Button>
            <CheckSignInButton variant="primary" check={signIn.check}>
              {translate('mcp.checkNow')}
            </CheckSignInButton>
          </>
        ) : (
          <>
            <Guide isLocal={isLocal} />
            <Button variant="ghost" onClick={onClose}>
              {translate('cancel')}
            </Button>
            <Button
              variant="primary"
              icon={isOnline && form.auth === 'oauth' ? 'external' : undefined}
              loading={setup.saving}
              disabled={!setup.canSubmit}
              onClick={setup.submit}
            >
              {submitLabel(setup)}
            </Button>
          </>
        )
      }
    >
      {signIn.waiting ? (
        <Waiting setup={setup} />
      ) : (
        <div className="mcps-steps">
          <AddressStep setup={setup} />
          {mode !== 'reconnect' && <NameStep setup={setup} />}
          <SignInStep setup={setup} n={rest} />
          <TestStep setup={setup} n={rest + 1} />
          {isOnline && <PrivacyHint serverId={server?.id} />}
        </div>
      )}
      {question}
    </AreaDialog>
  );
}
