/*
 * Renders the dialog that connects an online MCP server, or signs in again to the one passed in as
 * `server`. Form values, probe result, sign-in state and actions come from one `useAdd` result,
 * which is handed down as `add`, so the parts here keep no state of their own. Without a server,
 * the address is probed first, and the sign-in fields appear once there is a probe result. While a
 * sign-in is pending, a waiting view takes the place of the form. As soon as `done` holds a
 * server, a separate result dialog replaces everything else.
 */
import { shortAddress } from '@shared/mcp-address';
import { StatusChip } from 'bolm-ui/badge';
import { Button } from 'bolm-ui/button';
import { Dialog } from 'bolm-ui/dialog';
import { IconButton } from 'bolm-ui/icon-button';
import { Menu, MenuItem } from 'bolm-ui/menu';
import { Spinner } from 'bolm-ui/spinner';
import { TextField } from 'bolm-ui/text-field';
import type { McpAuth, McpProbe, McpServer } from '@/lib/records/mcp-servers';
import { translate } from '@/lib/texts/translate';
import { CheckSignInButton } from '@/ui/check-sign-in-button';
import { ErrorBanner } from '@/ui/error-banner';
import { ModuleIcon } from '@/ui/module-icon';
import { SegmentedControl } from '@/ui/segmented-control';
import { useDiscardQuestion } from '@/ui/use-discard-question';
import { PrivacyHint } from './privacy-hint';
import { ClientFields, KeyPair } from './sign-in-step';
import { McpToolsResult } from './tools-result';
import { type Add, type AddProps, useAdd } from './use-add';
import '@/integrations/texts';
import '../texts';
import './texts';
import './add-texts';
import './setup-dialog.css';
import './add-dialog.css';

/**
 * The order here is the order of the segments in the sign-in choice. Each value also completes a
 * text key such as `mcp.auth.oauth`, so a new method needs a text too.
 */
const AUTH: readonly McpAuth[] = ['oauth', 'header', 'none'];

/**
 * Stands in for a missing logo. Spreading the trimmed name splits it by code points, so an emoji
 * at the start isn't cut in half. " haus" gives "H", and a blank name gives "?". Screen readers
 * skip it.
 */
const letterOf = (name: string) => (
  <span className="mcp-letter" aria-hidden style={{ width: 34, height: 34, fontSize: 15 }}>
    {([...name.trim()][0] ?? '?').toUpperCase()}
  </span>
);

/** Shows what the service has found at the address. */
function Found({ probe, name }: { probe: McpProbe; name: string }) {
  // A probe without a tool count is shown as 0 tools. Only the text for `none` has a place for
  // `n`; the ones for `header` and `oauth` ignore it. The heading below uses `||`, so an empty
  // title or name also falls through to the shortened address.
  const { auth, icon, server_info: info, tools_count: n = 0, transport, url } = probe;
  return (
    <div className="mcpadd-found" role="status">
      {icon ? (
        <ModuleIcon name={null} icon={icon} size={24} box={34} fallback={letterOf(name)} />
      ) : (
        letterOf(name)
      )}
      <span>
        {info?.title || info?.name || shortAddress(url)}
        <small>
          {translate(`mcp.detect.${auth}`, { n })}
          {transport === 'sse' && ` · ${translate('mcp.sse')}`}
        </small>
      </span>
      <StatusChip tone={auth === 'none' ? 'ok' : 'warn'}>{translate(`mcp.auth.${auth}`)}</StatusChip>
    </div>
  );
}

/**
 * For a known server, the name and the choice of method are left out, and only the fields for the
 * method already in `form.auth` remain. The method `none` has no fields of its own, so just the
 * privacy hint follows.
 */
function SignInFields({ add, server }: { add: Add; server?: McpServer }) {
  // `canSubmit` is checked again when Enter is pressed in the key field, because the keyboard
  // doesn't go through the button in the footer that is disabled in that case.
  const { form, change, probing, canSubmit, submit } = add;
  return (
    <>
      {!server && (
        <>
          <TextField
            label={translate('mcp.name')}
            maxLength={80}
            placeholder={probing.probe?.suggested_name}
            value={form.name}
            onChange={(event) => change({ name: event.target.value })}
          />
          <SegmentedControl
            label={translate('mcp.authLabel')}
            size="sm"
            value={form.auth}
            options={AUTH.map((value) => ({ value, label: translate(`mcp.auth.${value}`) }))}
            onChange={(auth) => change({ auth })}
          />
        </>
      )}
      {form.auth === 'header' && (
        <>
          <KeyPair
            form={form}
            change={change}
            label={translate('mcp.headerValue')}
            focused={server !== undefined}
            onEnter={() => canSubmit && submit()}
          />
          <p className="mcps-hint">{translate('mcp.headerHint')}</p>
        </>
      )}
      {form.auth === 'oauth' && <ClientFields form={form} change={change} probe={probing.probe} />}
      <PrivacyHint serverId={server?.id} />
    </>
  );
}

/**
 * Shows the address field, the progress, the probe result and the sign-in fields in that order.
 * With a known server there is no address to enter, and the sign-in fields appear without a probe.
 * The name that the person typed takes precedence over the one suggested by the probe.
 */
function Form({ add, server }: { add: Add; server?: McpServer }) {
  const { form, probing, changeAddress, probe } = add;
  return (
    <>
      {!server && (
        <TextField
          label={translate('mcp.url')}
          hint={translate('mcp.urlHint')}
          error={probing.error || undefined}
          mono
          data-autofocus
          autoComplete="off"
          spellCheck={false}
          placeholder="https://mcp.example.com/mcp"
          value={form.address}
          onChange={(event) => changeAddress(event.target.value)}
          onBlur={probe}
          onKeyDown={(event) => {
            // Other keys must reach the field untouched, so this check comes before
            // `preventDefault`.
            if (event.key !== 'Enter') return;
            event.preventDefault();
            // Enter probes while the field keeps the focus. Leaving the field later calls `probe`
            // again through `onBlur`.
            probe();
          }}
        />
      )}
      {probing.busy && (
        <p className="mcpadd-found" role="status">
          <Spinner size={14} label="" /> {translate('mcp.probing')}
        </p>
      )}
      {probing.probe && (
        <Found probe={probing.probe} name={form.name || (probing.probe.suggested_name ?? '')} />
      )}
      {(server || probing.probe) && <SignInFields add={add} server={server} />}
    </>
  );
}

/**
 * Replaces the form while the sign-in is pending, so the entered values can't be changed during
 * that time. The spinner's label is empty because the text next to it already says what is
 * happening.
 */
const Waiting = () => (
  <div className="mcpadd-found" role="status">
    <Spinner size={16} label="" />
    <span>
      {translate('mcp.waitTitle')}
      <small>{translate('mcp.waitHint')}</small>
    </span>
  </div>
);

/**
 * Takes name, logo and address from the connected server's record instead of the form. A record
 * without an address yields an empty string for `shortAddress`.
 */
const Connected = ({ server }: { server: McpServer }) => (
  <span className="mcpadd-title">
    <ModuleIcon name={server.module_name} icon={server.icon} size={22} box={36} />
    <span>
      {translate('mcp.connectedTitle', { name: server.name })}
      <small>{shortAddress(server.url ?? '')}</small>
    </span>
  </span>
);

/** The dialog that connects an online MCP server by its address, or signs in to a known one again. */
export function McpServerAddDialog(props: AddProps) {
  const { server, onClose } = props;
  const add = useAdd(props);
  const { form, signIn, connecting, error, done } = add;
  // `add.written` tells the hook whether there is input to lose. `question` has to be rendered
  // inside the dialog below, or `leave` would have nowhere to ask.
  const { leave, question } = useDiscardQuestion(add.written);
  // Cancel calls `onClose` directly, while closing the dialog itself goes through `leave` first.
  const cancel = (
    <Button variant="ghost" onClick={onClose}>
      {translate('cancel')}
    </Button>
  );
  // This early return has to stay below the hooks, since React needs them called in the same order
  // on each render. Closing doesn't ask here: the server is connected, so no input is lost.
  if (done) {
    return (
      <Dialog
        title={<Connected server={done} />}
        onClose={onClose}
        quietFocus
        footer={
          <Button variant="primary" onClick={onClose}>
            {translate('done')}
          </Button>
        }
      >
        <McpToolsResult server={done} />
      </Dialog>
    );
  }
  // While the sign-in is pending, the footer offers a check instead of the connect button, and the
  // menu can open the sign-in page again. An error without text gets a general message, which
  // isn't marked as `remote` because it comes from the app's own texts.
  return (
    <Dialog
      title={server ? translate('mcp.reconnectTitle', { name: server.name }) : translate('mcp.addTitle')}
      description={server ? undefined : translate('mcp.addIntro')}
      asks
      onClose={() => leave(onClose)}
      more={
        signIn.waiting && (
          <Menu
            align="end"
            trigger={<IconButton icon="more" label={translate('mcp.more', { name: form.name })} />}
          >
            <MenuItem icon="external" onSelect={signIn.reopen}>
              {translate('mcp.reopen')}
            </MenuItem>
          </Menu>
        )
      }
      footer={
        <>
          {cancel}
          {signIn.waiting ? (
            <CheckSignInButton variant="primary" check={signIn.check}>
              {translate('mcp.checkNow')}
            </CheckSignInButton>
          ) : (
            <Button
              variant="primary"
              icon={form.auth === 'oauth' ? 'external' : undefined}
              loading={connecting}
              disabled={!add.canSubmit}
              onClick={add.submit}
            >
              {translate(form.auth === 'oauth' ? 'mcp.connectBrowser' : 'mcp.connect')}
            </Button>
          )}
        </>
      }
    >
      <div className="mcpadd">
        {signIn.waiting ? <Waiting /> : <Form add={add} server={server} />}
        {error && (
          <ErrorBanner remote={error.remote && error.text !== ''}>
            {error.text || translate('mcp.state.error')}
          </ErrorBanner>
        )}
      </div>
      {question}
    </Dialog>
  );
}
