/*
 * Draws the dialog that connects a module, while `useModuleConnect` holds the values, requests and
 * status that the parts share through the `connect` object. The body shows either the wait for a
 * browser sign-in or the facts, form fields and notices, and an error appears below in both cases.
 * The main button follows from the module's auth type and from whether there is a notice hash to
 * accept. Closing the dialog's frame goes through the discard question.
 */
import { Button } from 'bolm-ui/button';
import { useIgnoreHastyClicks } from 'bolm-ui/ignore-hasty-clicks';
import { Notice } from 'bolm-ui/notice';
import { Switch } from 'bolm-ui/switch';
import { TextArea, TextField } from 'bolm-ui/text-field';
import type { ModuleField } from '@/lib/records/modules';
import { currentLang, translate } from '@/lib/texts/translate';
import { integrationPageUrl } from '@/lib/web-links';
import { ModuleLeadIcon } from '@/modules/module-lead-icon';
import { privacyNoticeLabels } from '@/modules/notice-labels';
import { openUrlExternally } from '@/rich-text/links';
import { AreaDialog } from '@/ui/area/area-dialog';
import { CheckSignInButton } from '@/ui/check-sign-in-button';
import { joinNames } from '@/ui/module-status';
import { useDiscardQuestion } from '@/ui/use-discard-question';
import { openSettings } from '@/ui/window-events';
import { CompactModuleCheckNote, PermissionRow } from './connect-lines';
import { type ModuleConnect, type ModuleConnectProps, useModuleConnect } from './use-module-connect';

/**
 * Draws one field by its type, where anything other than `switch` and `textarea` becomes a
 * single-line input. The value lives in `connect`, so a field keeps no state of its own.
 */
function FormField({ field, connect }: { field: ModuleField; connect: ModuleConnect }) {
  const { key, label, description, type, required, secret, has_value, placeholder } = field;
  const { values, setValue, save } = connect;
  // Handled first because a switch needs a boolean, while the inputs below share props that hold
  // text.
  if (type === 'switch') {
    return (
      <div className="arm-switch">
        <span>
          <b>{label}</b>
          {description && <small>{description}</small>}
        </span>
        <Switch label={label} on={Boolean(values[key])} onChange={(on) => setValue(key, on)} />
      </div>
    );
  }
  // Shared by both text inputs. A missing value becomes an empty string, which keeps the input
  // controlled by React. A secret with `has_value` gets a placeholder about the kept key in place
  // of its own.
  const input = {
    label: (
      <>
        {label}
        {!required && <i className="arm-optional">{translate('arm.optional')}</i>}
      </>
    ),
    hint: description,
    placeholder: secret && has_value ? translate('arm.keyKept') : placeholder,
    value: String(values[key] ?? ''),
    autoComplete: 'off',
    spellCheck: false,
  };
  // Enter starts a new line here, so only the single-line input below saves with it.
  if (type === 'textarea')
    return <TextArea {...input} rows={4} onChange={(event) => setValue(key, event.target.value)} />;
  return (
    <TextField
      {...input}
      type={secret ? 'password' : 'text'}
      onChange={(event) => setValue(key, event.target.value)}
      onKeyDown={(event) => {
        if (event.key !== 'Enter') return;
        // Stops the browser's default action for Enter, so that nothing else happens beside the
        // save.
        event.preventDefault();
        void save();
      }}
    />
  );
}

/**
 * Replaces the form during a browser sign-in. The person can open the page again or ask for the
 * result at once, and the `status` role lets screen readers announce the wait.
 */
function Waiting({ connect }: { connect: ModuleConnect }) {
  return (
    <div className="arm-connect" role="status">
      <p className="arm-shimmer">{translate('modmgr.waitTitle')}</p>
      <p>{translate('modmgr.waitHint')}</p>
      <div className="arm-buttons">
        <Button size="sm" onClick={connect.reopenSignIn}>
          {translate('modmgr.reopen')}
        </Button>
        <CheckSignInButton size="sm" variant="ghost" check={connect.checkSignIn}>
          {translate('modmgr.checkNow')}
        </CheckSignInButton>
      </div>
    </div>
  );
}

/**
 * For a module that isn't activated, the lock row takes the place of the sign-in hint and the
 * agents. The provider row doesn't depend on activation and can appear in both cases.
 */
function Facts({ connect }: { connect: ModuleConnect }) {
  const { module, notActivated, canManage, orgName } = connect;
  const { auth, agents, display_name: name, privacy_notice: notice } = module;
  return (
    <div className="arm-facts">
      {notActivated && (
        <PermissionRow icon="lock" no>
          {translate(canManage ? 'arm.lockedOneAdmin' : 'arm.lockedOneMember', { org: orgName })}
        </PermissionRow>
      )}
      {!notActivated && auth === 'oauth' && (
        <PermissionRow icon="external">{translate('modmgr.oauthHint', { name })}</PermissionRow>
      )}
      {notice?.provider && (
        <PermissionRow icon="shield">
          {notice.provider.type === 'zavi'
            ? translate('arm.providerZavi')
            : translate('arm.provider', { name: notice.provider.name })}
        </PermissionRow>
      )}
      {agents.length > 0 && !notActivated && (
        <PermissionRow icon="users">{translate('modmgr.usedBy', { names: joinNames(agents) })}</PermissionRow>
      )}
    </div>
  );
}

function FinePrint({ connect: { module, notActivated } }: { connect: ModuleConnect }) {
  const guide = integrationPageUrl(module.module_name, currentLang());
  // A button instead of a link element, so that the address is opened by `openUrlExternally` and
  // the app's own window doesn't navigate.
  const link = (text: string, address: string) => (
    <button type="button" className="ar-inline" onClick={() => openUrlExternally(address)}>
      {text}
    </button>
  );
  // If the notice is available but its address is empty or missing, its link leads to the guide
  // page, the same target as the guide link.
  const notice = module.privacy_notice;
  return (
    <p className="arm-fine">
      {!notActivated && `${translate('arm.safe')} `}
      {notice?.available && (
        <>
          {link(translate('arm.noticeLink'), notice.url || guide)}
          {' · '}
        </>
      )}
      {link(translate('arm.guideLink'), guide)}
    </p>
  );
}

/**
 * Chooses the main button. There is none during the wait, nor for a person who can't manage a
 * module that isn't activated. Someone who can manage it gets a button to the settings, and in the
 * remaining cases the button connects the module.
 */
function Step({ connect, onClose }: { connect: ModuleConnect; onClose: () => void }) {
  const { module, notActivated, canManage, hash, blocked, busy } = connect;
  // Called ahead of the early returns because React needs the same hooks in the same order on each
  // render. The result is attached to the button only if there is a hash.
  const steady = useIgnoreHastyClicks(hash);
  if (connect.waiting) return null;
  if (notActivated) {
    if (!canManage) return null;
    return (
      <Button
        variant="primary"
        data-autofocus
        onClick={() => {
          // Closes this dialog before the settings open, so that it isn't left on top of them.
          onClose();
          openSettings('modules');
        }}
      >
        {translate('arm.lockedAdmin')}
      </Button>
    );
  }
  // Pairs each auth type with a label and an action. For example, `credentials` with a hash gives
  // the `arm.accept` label and `save`, and without one the `modmgr.saveTest` label and the same
  // action. Only `oauth` starts a sign-in instead of saving.
  const [label, act] = {
    oauth: [translate(hash ? 'arm.accept' : 'modmgr.connectBrowser'), connect.startSignIn] as const,
    credentials: [translate(hash ? 'arm.accept' : 'modmgr.saveTest'), connect.save] as const,
    none: [translate(hash ? 'arm.acceptActivate' : 'modmgr.activate'), connect.save] as const,
  }[module.auth];
  return (
    <Button
      ref={hash ? steady : undefined}
      variant="primary"
      data-autofocus
      loading={busy}
      disabled={blocked}
      onClick={() => void act()}
    >
      {label}
    </Button>
  );
}

/**
 * Returns the text beside the buttons. The wait is tested first and wins over the rest. A module
 * that isn't activated or has no auth gets an empty text, as there is nothing to sign in to or
 * fill in.
 */
function footText({ module, waiting, notActivated }: ModuleConnect): string {
  if (waiting) return translate('arm.waitFoot', { name: module.display_name });
  if (notActivated || module.auth === 'none') return '';
  return translate(module.auth === 'oauth' ? 'arm.footBrowser' : 'arm.footForm');
}

/** The dialog that connects a module in one step. It closes once the connection works. */
export function ModuleConnectDialog(props: ModuleConnectProps) {
  const { onClose } = props;
  const connect = useModuleConnect(props);
  const { module, notActivated, error } = connect;
  // `leave` decides by `edited` whether to ask before it closes. The `question` element has to be
  // rendered in the dialog below, or the question would never be visible.
  const { leave, question } = useDiscardQuestion(connect.edited);
  // The error status wins over the auth type, so a module with the auth `none` and an error gets
  // the title for reconnecting, not the one for activating.
  const again = module.status === 'error';
  const title = again
    ? 'arm.reconnectTitle'
    : module.auth === 'none'
      ? 'arm.activateTitle'
      : 'arm.connectTitle';
  const label = translate(title, { name: module.display_name });
  const labels = privacyNoticeLabels();
  // The fields appear only for an activated module with `credentials`. The error notice stands
  // outside the switch between wait and form, so that a problem during the sign-in is visible too.
  return (
    <AreaDialog
      label={label}
      title={label}
      head={<ModuleLeadIcon module={module} size={24} />}
      style={{ width: 480 }}
      asks
      onClose={() => leave(onClose)}
      foot={
        <>
          <span className="arm-foot">{footText(connect)}</span>
          <Button variant="ghost" onClick={onClose}>
            {translate('cancel')}
          </Button>
          <Step connect={connect} onClose={onClose} />
        </>
      }
    >
      {connect.waiting ? (
        <Waiting connect={connect} />
      ) : (
        <div className="arm-connect">
          {module.description && <p>{module.description}</p>}
          <Facts connect={connect} />
          {module.auth === 'credentials' &&
            !notActivated &&
            module.fields.map((field) => <FormField key={field.key} field={field} connect={connect} />)}
          {connect.check && <CompactModuleCheckNote check={connect.check} />}
          {connect.noticeMissing && (
            <Notice tone="warn" icon="lock">
              {labels.missing}. {labels.missingText}
            </Notice>
          )}
          {connect.orgLocked && (
            <Notice tone="warn" icon="lock">
              {labels.orgAdminHint(connect.orgName)}
            </Notice>
          )}
          <FinePrint connect={connect} />
        </div>
      )}
      {error && (
        <Notice tone="error" icon="alert" role="alert" className="arm-error">
          {error}
        </Notice>
      )}
      {question}
    </AreaDialog>
  );
}
