/*
 * Renders the part of the device page that deals with the rights of the operating system and the
 * state of the helper programs. It keeps no state: the settings, the page info and the running
 * action come in as props. A click on a grant button goes through the shared action, which asks
 * the device and then hands the new permissions to the parent. On Windows a single fixed line
 * replaces the permission rows.
 */
import type { DevicePageInfo, DeviceSettingsView, MacPermissions } from '@shared/bolm-bridge';
import { Button } from 'bolm-ui/button';
import { Notice } from 'bolm-ui/notice';
import { translate } from '@/lib/texts/translate';
import { getPlatformConfig } from '@/store/state';
import { SettingsCard, SettingsGroupHead, SettingsLine } from '@/ui/settings-rows';
import { translateRich } from '@/ui/translate-rich';
import { Pill } from './device-state-pill';
import type { DeviceAction } from './use-device-action';
import type { DeviceApi } from './use-device-settings';

/**
 * Each first entry is used three ways: as the key in `view.macPermissions`, as the argument of
 * `device.grant` and as part of the text keys.
 */
const RIGHTS = [
  ['accessibility', 'pointer'],
  ['screen', 'monitor'],
] as const;

interface HelpersLineProps {
  /** Undefined while the helper programs are being checked. */
  helpers: DevicePageInfo['helpers'] | undefined;
}

function HelpersLine({ helpers }: HelpersLineProps) {
  // Collects the names of the helpers that failed their check: with a (ok) and b (not ok) it gives
  // ['b']. While `helpers` is undefined the list is empty, so the line shows its normal text, and
  // the pill is left out because there is no result yet.
  const missing = helpers?.filter(({ ok }) => !ok).map(({ name }) => name) ?? [];
  const isBroken = missing.length > 0;
  return (
    <SettingsLine
      lead="bolt"
      title={translate('dev1.helpers')}
      sub={
        isBroken
          ? translate('dev1.helpersMissing', { names: missing.join(', ') })
          : translate('dev1.helpersSub')
      }
      end={
        helpers && (
          <Pill tone={isBroken ? 'err' : 'ok'}>
            {translate(isBroken ? 'dev1.helpersBroken' : 'dev1.ready')}
          </Pill>
        )
      }
    />
  );
}

/**
 * `busy` holds the name of the running action, or null. The row whose `kind` equals it shows the
 * spinner, but any name disables the button, so that a second request can't start meanwhile.
 */
interface RightLineProps {
  kind: 'accessibility' | 'screen';
  icon: string;
  isGranted: boolean;
  busy: string | null;
  onGrant: () => void;
}

function RightLine({ kind, icon, isGranted, busy, onGrant }: RightLineProps) {
  // The title doubles as the name of the settings pane in the guide text, and as the description
  // that tells the otherwise identical grant buttons apart for screen readers.
  const title = translate(`mac.perm.${kind}`);
  return (
    <SettingsLine
      lead={icon}
      title={title}
      sub={
        <>
          {translate(`mac.perm.${kind}Hint`)}
          {!isGranted && <> {translateRich('mac.perm.guide', { pane: title })}</>}
        </>
      }
      end={
        isGranted ? (
          <Pill tone="ok">{translate('dev1.perm.ok')}</Pill>
        ) : (
          <>
            <Pill tone="wait">{translate('dev1.perm.missing')}</Pill>
            <Button
              size="sm"
              variant="primary"
              loading={busy === kind}
              disabled={busy !== null}
              aria-description={title}
              onClick={onGrant}
            >
              {translate('mac.perm.grant')}
            </Button>
          </>
        )
      }
    />
  );
}

interface RightsSectionProps {
  device: DeviceApi;
  view: DeviceSettingsView;
  /** Undefined while it loads, null if that failed. */
  info: DevicePageInfo | null | undefined;
  action: DeviceAction;
  /**
   * Offered only outside Windows, where there are permissions to ask for again.
   */
  onRecheck: () => void;
  /**
   * Called with the answer of `device.grant` once it arrives. If the request fails, it isn't
   * called and the view keeps its old permissions.
   */
  onGranted: (permissions: MacPermissions) => void;
}

/** Shows the permissions that the operating system has granted, and lets the person request missing ones. */
export function RightsSection({ device, view, info, action, onRecheck, onGranted }: RightsSectionProps) {
  // 'win32' stands for every Windows, 64-bit too. If the platform isn't known, the comparison is
  // false and the permission rows appear.
  const isWindows = getPlatformConfig()?.platform === 'win32';
  return (
    <>
      <SettingsGroupHead
        sub={translate('dev1.rightsSub')}
        end={
          !isWindows && (
            <Button size="sm" variant="ghost" icon="refresh" onClick={onRecheck}>
              {translate('dev1.recheck')}
            </Button>
          )
        }
      >
        {translate('dev1.rights')}
      </SettingsGroupHead>
      <SettingsCard>
        {isWindows ? (
          <SettingsLine
            lead="monitor"
            title={translate('dev1.winInput')}
            sub={translate('dev1.winInputSub')}
            end={<Pill tone="ok">{translate('dev1.ready')}</Pill>}
          />
        ) : (
          RIGHTS.map(([kind, icon]) => (
            <RightLine
              key={kind}
              kind={kind}
              icon={icon}
              isGranted={view.macPermissions[kind] === 'granted'}
              busy={action.busy}
              onGrant={() => action.run(kind, async () => onGranted(await device.grant(kind)))}
            />
          ))
        )}
        {/* Rendered even before it has loaded, so that nothing below it moves under the pointer later. */}
        {(info === undefined || (info?.helpers.length ?? 0) > 0) && <HelpersLine helpers={info?.helpers} />}
      </SettingsCard>
      {action.error && (
        <Notice tone="error" role="alert">
          {action.error}
        </Notice>
      )}
    </>
  );
}
