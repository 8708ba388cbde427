/*
 * Builds the menu with the further actions of a module's side panel. Which entries appear follows
 * from the record alone, and the guide is the one entry without a condition. The menu keeps no
 * state and sends no requests itself: a choice either calls back to the panel or opens a web page.
 */
import { Menu, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import type { ModuleRecord } from '@/lib/records/modules';
import { currentLang, translate } from '@/lib/texts/translate';
import { integrationPageUrl } from '@/lib/web-links';
import { openUrlExternally } from '@/rich-text/links';
import { AreaIconButton } from '@/ui/area/area-icon-button';
import { moduleAction } from '@/ui/module-status';

export interface ModulePanelActions {
  /**
   * Serves the first connection as well as reconnecting; the module's state tells which.
   */
  onConnect: (module: ModuleRecord) => void;
  /** Opens the dialog with all settings of the module. */
  onSettings: (module: ModuleRecord, intent?: 'disconnect') => void;
}

interface ModulePanelMenuProps extends ModulePanelActions {
  module: ModuleRecord;
  /**
   * Disables just the test entry. The others stay usable while an action runs.
   */
  busy: boolean;
  onTest: () => void;
  /**
   * Asks the panel for its confirmation dialog and doesn't disconnect yet. Local modules don't
   * come this way: they open the settings dialog with the intent 'disconnect'.
   */
  onDisconnect: () => void;
}

export function ModulePanelMenu(props: ModulePanelMenuProps) {
  const { module, busy, onTest, onConnect, onSettings, onDisconnect } = props;
  // The reconnect entry is hidden when moduleAction already yields 'reconnect', because the
  // panel's footer then has a button for it. Disconnecting is offered only if the connection's
  // source is 'user'.
  const { module_name, connected, retired, local, manual, privacy_notice: notice } = module;
  const name = { name: module.display_name };
  // Target of the guide entry, and also the fallback for a privacy notice that has no address of
  // its own.
  const guide = integrationPageUrl(module_name, currentLang());
  // The entry's subtitle uses just the first sentence. From 'It stops. Agents lose it.' the split
  // leaves 'It stops', and the full stop is added again.
  const loss = translate('modmgr.disconnectText', name);
  return (
    <Menu
      align="end"
      trigger={<AreaIconButton icon="more" label={translate('modmgr.more', name)} tipSide="bottom" />}
    >
      {connected && !retired && (
        <MenuItem icon="refresh" disabled={busy} onSelect={onTest}>
          {translate('modmgr.test')}
        </MenuItem>
      )}
      {connected && !retired && moduleAction(module) !== 'reconnect' && (
        <MenuItem icon="link" onSelect={() => onConnect(module)}>
          {translate('modmgr.reconnect')}
        </MenuItem>
      )}
      {notice?.available && (
        <MenuItem icon="shield" onSelect={() => openUrlExternally(notice.url || guide)}>
          {translate('modmgr.viewNotice')}
        </MenuItem>
      )}
      <MenuItem icon="book" onSelect={() => openUrlExternally(guide)}>
        {translate('modmgr.guideMenu')}
      </MenuItem>
      {(local || manual) && (
        <MenuItem icon="settings" onSelect={() => onSettings(module)}>
          {translate('modmgr.details')}
        </MenuItem>
      )}
      {connected && module.source === 'user' && (
        <>
          <MenuSeparator />
          <MenuItem
            icon="plug"
            tone="danger"
            sub={`${loss.split('. ')[0]}.`}
            onSelect={() => (local ? onSettings(module, 'disconnect') : onDisconnect())}
          >
            {translate('modmgr.disconnect')} …
          </MenuItem>
        </>
      )}
    </Menu>
  );
}
