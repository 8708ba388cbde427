/*
 * Draws the content of a module's settings dialog from one settings object, which holds the
 * record, a derived view and the current phase. Exactly one main case is shown: retired, not
 * activated, waiting for the browser, or the connection itself. In the last case, local modules
 * get the 1Password setup and others get the general connection part with its form. The parts keep
 * no state of their own; entries and results go back through the functions in the settings object.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { Notice } from 'bolm-ui/notice';
import { MissingNoticeNote } from 'bolm-ui/privacy/notice-dialog';
import { Spinner } from 'bolm-ui/spinner';
import type { ReactNode } from 'react';
import type { ModuleRecord } from '@/lib/records/modules';
import { currentLang, translate } from '@/lib/texts/translate';
import { integrationPageUrl } from '@/lib/web-links';
import { openUrlExternally } from '@/rich-text/links';
import { lazyView } from '@/ui/lazy-view';
import { ModuleConfigForm } from './config-form';
import { ModuleCheckNote } from './module-check-note';
import { privacyNoticeLabels } from './notice-labels';
import { ModulePrivacyStatus } from './privacy-status';
import { type ModuleSettingsView, signInHint } from './settings-view';
import type { ModuleSettings } from './use-module-settings';

/**
 * Reads the language on each call, so the guide opens in the language selected at that time.
 */
export const openModuleGuide = (module: string) =>
  openUrlExternally(integrationPageUrl(module, currentLang()));

/**
 * The dynamic import keeps the 1Password setup and its styles out of the initial code until a
 * dialog needs them.
 */
const OnePasswordSetup = lazyView(async () => (await import('./one-password/setup')).OnePasswordSetup);

interface PartProps {
  module: ModuleRecord;
  view: ModuleSettingsView;
}

/**
 * The keys are the possible kinds of sign-in, which also complete the text key "modmgr.auth." in
 * SignInKind.
 */
const KIND_ICONS = { oauth: 'external', credentials: 'key', none: 'check' } as const;

function SignInKind({ module, view }: PartProps) {
  // In these cases the way to sign in doesn't matter, or the content explains it itself, as the
  // 1Password setup does.
  if (view.notActivated || view.retired || view.inBrowser || view.isLocal) return null;
  // A module can offer a manual token beside its normal sign-in. If its auth is "oauth" but the
  // form is open or a token is in use, the line says "credentials", to match what the person sees
  // below it.
  const kind = view.manual && (view.showForm || view.viaToken) ? 'credentials' : module.auth;
  return (
    <p className="mod-line">
      <Icon name={KIND_ICONS[kind]} size={14} />
      {translate(`modmgr.auth.${kind}`)}
    </p>
  );
}

/**
 * A connected module without agents still gets a line, which says that nobody uses it. Without a
 * connection there is no line.
 */
const UsedBy = ({ module: { connected, agents } }: { module: ModuleRecord }) =>
  connected ? (
    <p className="mod-line">
      <Icon name="users" size={14} />
      {agents.length
        ? translate('modmgr.usedBy', { names: agents.map(({ name }) => name).join(', ') })
        : translate('modmgr.usedByNone')}
    </p>
  ) : null;

/**
 * Has a fixed length, so it doesn't reveal how long the saved secret is.
 */
const MASKED = '••••••••';

/**
 * Shows a secret as the mask if one is stored, and other fields with their value. A missing secret
 * or an empty value becomes a dash. Switches are left out.
 */
const SavedValues = ({ module: { fields } }: { module: ModuleRecord }) => (
  <dl className="mod-saved">
    {fields
      .filter(({ type }) => type !== 'switch')
      .map(({ key, label, secret, has_value, value }) => (
        <div key={key}>
          <dt>{label}</dt>
          <dd>{(secret ? has_value && MASKED : value) || '—'}</dd>
        </div>
      ))}
  </dl>
);

/**
 * Both roles get a notice, but its text differs: those who can manage modules can act on it, and
 * others can't. The hint about a missing privacy notice is likewise reserved for managers.
 */
function NotActivated({ module, view, org }: PartProps & { org: string }) {
  const { canManage } = view.privacyOptions;
  return (
    <>
      <Notice tone="warn" icon="lock">
        {translate(canManage ? 'modmgr.notActivatedAdmin' : 'modmgr.notActivatedMember', { org })}
      </Notice>
      {canManage && view.orgNoticeMissing && <MissingNoticeNote labels={privacyNoticeLabels()} />}
      <ModulePrivacyStatus m={module} opts={view.privacyOptions} />
    </>
  );
}

/** Explains how to connect the module, or describes the existing connection. */
function Connection({ module, view, form }: PartProps & { form: ReactNode }) {
  // The install step and the guide are offered just before connecting, so both disappear once the
  // module is connected.
  const { auth, connected, display_name: name, module_name, pre_install_url: preInstall, source } = module;
  // The form and the saved values exclude each other. Saved values appear for a connection with
  // credentials or a token while the form is closed.
  const { showForm, viaToken, manual } = view;
  return (
    <>
      {preInstall && !connected && (
        <Notice
          tone="info"
          action={
            <Button size="sm" onClick={() => openUrlExternally(preInstall)}>
              {translate('modmgr.preInstallOpen')}
            </Button>
          }
        >
          {translate('modmgr.preInstall')}
        </Notice>
      )}
      {connected && source === 'org' && (
        <Notice tone="info" icon="users">
          {translate('modmgr.orgSource')}
        </Notice>
      )}
      {!connected && (
        <button type="button" className="mod-link" onClick={() => openModuleGuide(module_name)}>
          {translate('modmgr.guide', { name })}
        </button>
      )}
      {auth === 'oauth' && !showForm && <p>{signInHint(module, view)}</p>}
      {manual && showForm && <p>{translate('modmgr.ownTokenHint', { name })}</p>}
      {auth === 'none' && (
        <p>{translate(connected ? 'modmgr.noneConnected' : 'modmgr.noneHint', { name })}</p>
      )}
      {showForm && form}
      {!showForm && ((auth === 'credentials' && connected) || viaToken) && <SavedValues module={module} />}
    </>
  );
}

/** The content of a module's settings dialog, which depends on the module's state. */
export function ModuleSettingsBody({ settings }: { settings: ModuleSettings }) {
  const { module, view, phase, place, values } = settings;
  // Nothing can be drawn until both the record and its view exist. The code below relies on this
  // check.
  if (!module || !view) return null;
  const { retired, notActivated, inBrowser, isLocal } = view;
  const labels = privacyNoticeLabels();

  // The order of the checks is a ranking. A module that is both retired and not activated shows
  // the retirement message, and waiting for the browser counts only if neither applies.
  const content = () => {
    if (retired) {
      return (
        <>
          <Notice tone="warn" icon="mail">
            {module.retired?.message}
          </Notice>
          <UsedBy module={module} />
        </>
      );
    }
    if (notActivated) return <NotActivated module={module} view={view} org={place.orgName} />;
    // The form isn't drawn while the sign-in runs in the browser, so the person can't change
    // entries in the meantime.
    if (inBrowser) {
      return (
        <div className="mod-wait" role="status">
          <Spinner size={18} label="" />
          <div>
            <b>{translate('modmgr.waitTitle')}</b>
            <p>{translate('modmgr.waitHint')}</p>
          </div>
        </div>
      );
    }
    // The two conditions that disable the 1Password setup each have a notice further down, so the
    // person learns why its buttons don't respond.
    return (
      <>
        {!isLocal ? (
          <Connection
            module={module}
            view={view}
            form={<ModuleConfigForm fields={module.fields} values={values} set={settings.setValue} />}
          />
        ) : (
          <OnePasswordSetup
            m={module}
            disabled={view.adminFirst || view.userNoticeMissing}
            guard={settings.guardConnect}
            onModule={settings.takeSaved}
            onTyped={settings.setTyped}
          />
        )}
        <ModuleCheckNote check={module.check} busy={phase === 'testing' || phase === 'saving'} />
        <UsedBy module={module} />
        {isLocal && view.adminFirst && (
          <Notice tone="warn" icon="lock">
            {labels.orgAdminHint(place.orgName)}
          </Notice>
        )}
        {view.userNoticeMissing && <MissingNoticeNote labels={labels} />}
        <ModulePrivacyStatus m={module} opts={view.privacyOptions} />
      </>
    );
  };

  // The error stands outside the cases above, so it is visible in each of them, also when the form
  // isn't shown.
  return (
    <div className="mod-settings">
      <SignInKind module={module} view={view} />
      {content()}
      {settings.error && (
        <Notice tone="error" icon="alert" role="alert">
          {settings.error}
        </Notice>
      )}
    </div>
  );
}
