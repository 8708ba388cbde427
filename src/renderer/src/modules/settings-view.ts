/*
 * Derives what a module's settings dialog shows from the module's record, the current phase, the
 * form flags and the person's rights in the organisation. `moduleSettingsView` keeps no state, so
 * it has to be computed again whenever one of these changes. It first settles flags such as
 * `isLocal` and `consentFirst`, and then chooses the steps from them. The label and hint functions
 * take the finished view, so that their texts follow the same flags as the buttons.
 */
import {
  connectNoticeContext,
  needsOrgAdminFirst,
  noticeDecision,
  privacyStatusRows,
} from 'bolm-ui/privacy/notice';
import type { ModuleRecord } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { connectionFormMode } from './connection';
import { privacyNoticeLabels } from './notice-labels';

export type Phase = 'idle' | 'opening' | 'browser' | 'testing' | 'saving' | 'activating';

interface SettingsState {
  module: ModuleRecord;
  phase: Phase;
  /** Whether the person is changing saved credentials. */
  editing: boolean;
  /**
   * Whether the person chose to enter a token of their own. It matters only through
   * `connectionFormMode`.
   */
  ownToken: boolean;
}

interface ModulePlace {
  /**
   * Null in the personal context.
   */
  orgId: string | null;
  orgName: string;
  canManage: boolean;
}

/** A step that the dialog offers as its main button or, if it is less important, in its menu. */
type Step = 'activateOrg' | 'checkNow' | 'consent' | 'save' | 'signIn' | 'edit' | 'enable';

/** Returns what a module's settings dialog shows, and which steps it offers. */
export function moduleSettingsView(
  { module, phase, editing, ownToken }: SettingsState,
  { orgId, orgName, canManage }: ModulePlace,
) {
  const inOrg = orgId !== null;
  const { auth, connected, status } = module;
  const { manual, viaToken, showForm } = connectionFormMode(module, { ownToken, editing });
  const retired = Boolean(module.retired);
  const notActivated = status === 'not_activated';
  const inBrowser = phase === 'browser';
  // Connected by the person, not through the organisation. Only such a connection can be
  // disconnected here.
  const own = connected && module.source === 'user';
  const isLocal = Boolean(module.local) && !retired && !notActivated && module.source !== 'org' && !inBrowser;

  const options = { canManage, inOrg, org: orgName, connecting: !connected && showForm };
  const rows = retired ? [] : privacyStatusRows(module, options, privacyNoticeLabels());
  const openConsent = rows.find((row) => row.needs);
  // After an error the main button is needed for repair, so an open consent does not come first
  // then. Nor does it while saved credentials are being edited.
  const consentFirst =
    openConsent !== undefined && status !== 'error' && !notActivated && !inBrowser && !(showForm && editing);

  // The first match wins, so the order matters. A module that is not activated, for example,
  // offers nothing but activation, and that only to someone who can manage the organisation's
  // modules.
  const steps = (): { main?: Step; menu?: Step } => {
    if (retired) return {};
    if (notActivated) return canManage ? { main: 'activateOrg' } : {};
    if (inBrowser) return { main: 'checkNow' };
    if (isLocal) return consentFirst ? { main: 'consent' } : {};
    if (showForm && auth !== 'none') return { main: 'save' };
    // The way to renew the connection. It moves to the menu while consent takes the main button;
    // other kinds of `auth` have none.
    const again = auth === 'oauth' ? 'signIn' : auth === 'credentials' ? 'edit' : undefined;
    if (consentFirst) return { main: 'consent', menu: again };
    if (auth === 'oauth') {
      // A working `oauth` connection offers a new sign-in only in the menu. With status `error`,
      // or with a connection through a token, signing in becomes the main step.
      const settled = connected && status !== 'error' && !viaToken;
      return settled ? { menu: 'signIn' } : { main: 'signIn' };
    }
    if (auth === 'credentials') return status === 'error' ? { main: 'edit' } : { menu: 'edit' };
    return connected ? {} : { main: 'enable' };
  };

  return {
    manual,
    viaToken,
    showForm,
    retired,
    notActivated,
    inBrowser,
    isLocal,
    own,
    busy: phase !== 'idle',
    privacyOptions: options,
    openConsent,
    consentFirst,
    userNoticeMissing: !connected && noticeDecision(module, 'user') === 'missing',
    orgNoticeMissing: notActivated && noticeDecision(module, 'org') === 'missing',
    adminFirst: needsOrgAdminFirst(module, { canManage, inOrg }),
    connectContext: connectNoticeContext(inOrg),
    canDeactivate: canManage && module.org_active === true && !inBrowser,
    canDisconnect: own && !inBrowser,
    steps: steps(),
  };
}

export type ModuleSettingsView = ReturnType<typeof moduleSettingsView>;

export function signInLabel(module: ModuleRecord, { manual, viaToken }: ModuleSettingsView): string {
  // A connection through a token does not count here, because signing in would replace it rather
  // than renew it.
  if (module.connected && !viaToken) return translate('modmgr.reconnect');
  return manual
    ? translate('modmgr.connectWith', { name: module.display_name })
    : translate('modmgr.connectBrowser');
}

/** Returns the text that an `oauth` module shows instead of a form. */
export function signInHint(module: ModuleRecord, { manual, viaToken, own }: ModuleSettingsView): string {
  const name = { name: module.display_name };
  if (viaToken) return translate('modmgr.viaToken', name);
  if (own) return translate(manual ? 'modmgr.appConnected' : 'modmgr.oauthConnected', name);
  return translate(manual ? 'modmgr.appHint' : 'modmgr.oauthHint', name);
}
