/*
 * Puts the page together from two kinds of settings. The name and the control switches are edits
 * in one form that the save bar stores, while rights and folders change on the device directly and
 * pass their results to `merge`. Both ways update the same `view`, from which the sections are
 * drawn. The hooks run before the early return for the skeleton, since React needs them in the
 * same order on each render. Sections that need the device appear only once `view` says that it is
 * supported.
 */
import { TextField } from 'bolm-ui/text-field';
import { translate } from '@/lib/texts/translate';
import { getBridge, getPlatformConfig } from '@/store/state';
import { SectionError } from '@/ui/section-states';
import { SettingsCard, SettingsEmpty, SettingsField, SettingsPageHead } from '@/ui/settings-rows';
import { SectionSkeleton } from '@/ui/skeletons';
import { useControlForm } from './control-form';
import { ControlSection } from './control-section';
import { DeviceAccessSection } from './device-access-section';
import { FoldersSection } from './folders-section';
import { IslandSettingsSection } from './island/island-settings-section';
import { useTalkSettings } from './island/use-talk-settings';
import { LocalMcpSection } from './local-mcp-section';
import { DeviceAuditLog } from './log/device-audit-log';
import { Overview } from './overview';
import { useDevicePageInfo } from './page-info';
import { RightsSection } from './rights-section';
import { DeviceStorageDiagnostics } from './storage/device-storage-diagnostics';
import { SwitchField } from './switch-field';
import { useAutoStartSetting } from './use-auto-start';
import { useDeviceAction } from './use-device-action';
import { useDeviceSettings } from './use-device-settings';
import '@/settings/texts';
import './overview-texts';
import './texts';
import './device.css';

/** The settings page for this computer: what agents may do on it, and how the app itself behaves. */
export function DevicePage() {
  // Undefined without a bridge. The page then skips the skeleton and the device sections, but can
  // still show auto-start and the storage diagnostics.
  const device = getBridge()?.device;
  const platform = getPlatformConfig()?.platform;
  const isMacOrWindows = platform === 'darwin' || platform === 'win32';
  // `merge` takes partial news, so a section can report just the field it changed, such as
  // `readAllowedPaths`.
  const { view, error, load, merge, recheck } = useDeviceSettings(device);
  const island = useTalkSettings(platform === 'win32');
  // `value` includes unsaved edits, so the page head shows a new name while the person is still
  // typing it.
  const { value, set, isNamed } = useControlForm(device, view, merge);
  const [info] = useDevicePageInfo();
  const autoStart = useAutoStartSetting();
  // Shared by the rights and the folders, so an action started in one also counts as busy in the
  // other. `DeviceAccessSection` has its own.
  const action = useDeviceAction();
  // False while `view` is still null as well. The text for unsupported computers therefore checks
  // for an explicit `false`, so that it doesn't show after a failed load.
  const isSupported = view?.supported === true;

  const head = (
    <SettingsPageHead
      title={translate(isMacOrWindows ? 'dev1.title' : 'settings.thisComputer')}
      sub={[value?.name, info?.os].filter(Boolean).join(' · ')}
    />
  );
  // Waits for the device's and the island's settings, because a section that appears later would push the others down.
  if (device && ((!view && error === null) || island.settings === undefined))
    return (
      <>
        {head}
        <SectionSkeleton />
      </>
    );
  // A failed load also gets here: without a `view`, the error with its retry button takes the
  // place of the device sections, and the rest of the page stays usable.
  return (
    <>
      {head}
      {error !== null && (
        <SectionError error={error} title={translate('mac.loadFailed')} onRetry={() => void load()} />
      )}
      {isSupported && <Overview view={view} />}
      {(isSupported || autoStart.isSupported) && (
        <SettingsCard>
          {isSupported && value && (
            <SettingsField
              htmlFor="device-name"
              title={translate('dev1.name')}
              sub={translate('dev1.nameSub')}
            >
              <TextField
                id="device-name"
                size="sm"
                maxLength={60}
                value={value.name}
                aria-invalid={!isNamed || undefined}
                onChange={(event) => set('name', event.target.value)}
              />
            </SettingsField>
          )}
          {autoStart.isSupported && (
            <SwitchField
              title={translate('dev1.autostart')}
              sub={translate('dev1.autostartSub')}
              on={autoStart.value?.enabled ?? false}
              disabled={!autoStart.value}
              onChange={(on) => autoStart.set('enabled', on)}
            />
          )}
        </SettingsCard>
      )}
      {isMacOrWindows && <IslandSettingsSection {...island} />}
      {view?.supported === false && isMacOrWindows && (
        <SettingsEmpty>{translate('dev1.unsupported')}</SettingsEmpty>
      )}
      {device && isSupported && value && (
        <>
          <ControlSection view={view} value={value} set={set} />
          <RightsSection
            device={device}
            view={view}
            info={info}
            action={action}
            onRecheck={recheck}
            onGranted={(macPermissions) => merge({ macPermissions })}
          />
          <DeviceAccessSection device={device} />
          <FoldersSection
            device={device}
            paths={view.readAllowedPaths}
            action={action}
            onChange={(readAllowedPaths) => merge({ readAllowedPaths })}
          />
          <LocalMcpSection />
          <DeviceAuditLog device={device} />
        </>
      )}
      <DeviceStorageDiagnostics />
    </>
  );
}
