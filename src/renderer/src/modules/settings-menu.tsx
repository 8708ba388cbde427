/*
 * Renders the menu with a module's less prominent actions, using the state and callbacks that
 * `useModuleSettings` returns. Most conditions come precomputed in `view`, and `steps.menu` names
 * the sign-in or edit step while the dialog's main button is taken or needs none. Choosing an item
 * calls back into `settings`, which changes the record or the phase, and the menu then renders
 * anew from the new view. The two items at the end only ask for confirmation, so nothing is
 * deactivated or disconnected by the click itself.
 */
import { IconButton } from 'bolm-ui/icon-button';
import { Menu, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { translate } from '@/lib/texts/translate';
import { openModuleGuide } from './settings-body';
import { signInLabel } from './settings-view';
import type { ModuleSettings } from './use-module-settings';

/** The menu with further actions for a module. */
export function ModuleSettingsMenu({ settings }: { settings: ModuleSettings }) {
  // Both are null until the first record is there, and every condition below reads them.
  const { module, view, ownToken } = settings;
  if (!module || !view) return null;
  const { inBrowser, retired, notActivated, showForm, busy, openConsent, steps } = view;
  // Both parts are false during a browser sign-in, so the separator and the ending actions
  // disappear until the wait is over.
  const canEnd = view.canDeactivate || view.canDisconnect;
  // A retired module keeps its menu only so that an existing connection or activation can still be
  // ended.
  if (retired && !canEnd) return null;
  const name = { name: module.display_name };
  // Nothing is under way that a switch to a token would interrupt: the form is closed and no
  // browser sign-in is waiting.
  const settled = !retired && !notActivated && !inBrowser && !showForm;
  return (
    <Menu align="end" trigger={<IconButton icon="more" label={translate('modmgr.more', name)} />}>
      {inBrowser && (
        <MenuItem icon="link" onSelect={settings.reopenSignIn}>
          {translate('modmgr.reopen')}
        </MenuItem>
      )}
      {openConsent && !view.consentFirst && !notActivated && !inBrowser && (
        <MenuItem icon="check" onSelect={() => settings.acceptNotice(openConsent.ctx)}>
          {openConsent.action}
        </MenuItem>
      )}
      {module.connected && !retired && !inBrowser && !showForm && (
        <MenuItem icon="refresh" disabled={busy} onSelect={() => void settings.test()}>
          {translate('modmgr.test')}
        </MenuItem>
      )}
      {steps.menu === 'signIn' && (
        <MenuItem
          icon="link"
          disabled={busy || view.userNoticeMissing}
          onSelect={() => void settings.startSignIn()}
        >
          {signInLabel(module, view)}
        </MenuItem>
      )}
      {steps.menu === 'edit' && (
        <MenuItem icon="edit" onSelect={settings.edit}>
          {translate('modmgr.reconnect')}
        </MenuItem>
      )}
      {view.manual && settled && !view.own && (
        <MenuItem icon="shield" onSelect={() => settings.chooseOwnToken(true)}>
          {translate('modmgr.useOwnToken')}
        </MenuItem>
      )}
      {view.viaToken && settled && (
        <MenuItem icon="edit" onSelect={settings.edit}>
          {translate('modmgr.editToken')}
        </MenuItem>
      )}
      {view.manual && ownToken && !module.connected && (
        <MenuItem icon="link" onSelect={() => settings.chooseOwnToken(false)}>
          {translate('modmgr.backToApp', name)}
        </MenuItem>
      )}
      {!retired && (
        <MenuItem icon="link" onSelect={() => openModuleGuide(module.module_name)}>
          {translate('modmgr.guideMenu')}
        </MenuItem>
      )}
      {!retired && module.privacy_notice?.available && (
        <MenuItem icon="shield" onSelect={settings.viewNotice}>
          {translate('modmgr.viewNotice')}
        </MenuItem>
      )}
      {!retired && canEnd && <MenuSeparator />}
      {view.canDeactivate && (
        <MenuItem icon="power" tone="danger" disabled={busy} onSelect={() => settings.ask('deactivate')}>
          {translate('modmgr.deactivate')}
        </MenuItem>
      )}
      {view.canDisconnect && (
        <MenuItem icon="plug" tone="danger" disabled={busy} onSelect={() => settings.ask('disconnect')}>
          {translate('modmgr.disconnect')}
        </MenuItem>
      )}
    </Menu>
  );
}
