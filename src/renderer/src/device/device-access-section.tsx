/*
 * Loads the list of data areas from the device and lays the person's unsaved switches over it.
 * Flipping a switch only edits the form, and the save bar later sends the full list of enabled
 * areas. Asking the system for access is separate and happens immediately, through an action whose
 * key is the area's id. Answers to loads, saves and requests all end up in `areas`, which supplies
 * the form's base values and the status in each row.
 */
import type { DeviceAccessArea } from '@shared/bolm-bridge';
import { Button } from 'bolm-ui/button';
import { Notice } from 'bolm-ui/notice';
import { Switch } from 'bolm-ui/switch';
import { useState } from 'react';
import { hasText, translate } from '@/lib/texts/translate';
import { DEVICE_ACCESS_AREAS, DEVICE_AREA_TEXTS, macPermissionIcons } from '@/ui/device-access/device-areas';
import { usePatchForm } from '@/ui/save/patch-form';
import { useSaveBarSection } from '@/ui/save/save-bar-section';
import { SectionError } from '@/ui/section-states';
import { SettingsCard, SettingsGroupHead, SettingsLine } from '@/ui/settings-rows';
import { translateRich } from '@/ui/translate-rich';
import { useLoad } from '@/ui/use-load';
import { useWindowFocus } from '@/ui/use-window-focus';
import { Pill } from './device-state-pill';
import { useDeviceAction } from './use-device-action';
import type { DeviceApi } from './use-device-settings';

/**
 * Has no entry for `none` and `unknown`. `AreaLine` leaves out the pill for those two before it
 * looks up a tone here.
 */
const STATUS_TONES = { granted: 'ok', 'not-determined': 'wait', denied: 'err', restricted: 'err' } as const;

/** Returns whether the system hasn't asked the person for this access yet, or doesn't report whether it has. */
const isOpen = (status: DeviceAccessArea['status']) => status === 'not-determined' || status === 'unknown';

interface AreaLineProps {
  area: DeviceAccessArea;
  on: boolean;
  /**
   * The key of the running action, or null. The grant button of that area shows the progress, and
   * the grant buttons of the other areas are disabled meanwhile.
   */
  busy: string | null;
  onSwitch: (on: boolean) => void;
  onRequest: () => void;
  onOpenSettings: () => void;
}

function AreaLine({ area: { id, status }, on, busy, onSwitch, onRequest, onOpenSettings }: AreaLineProps) {
  // An area that isn't in the list has no icon or texts, so it gets no row. It still takes part in
  // saving: if it was enabled, its id is sent again.
  const known = DEVICE_ACCESS_AREAS.find((each) => each === id);
  if (!known) return null;
  const title = translate(DEVICE_AREA_TEXTS[known].title);
  // Not each area has a text for its settings pane, so the guide falls back to the area's title.
  const pane = `mac.access.pane.${id}`;
  return (
    <SettingsLine
      lead={macPermissionIcons[known]}
      title={title}
      sub={
        <>
          {translate(DEVICE_AREA_TEXTS[known].hint)}
          {on && status === 'denied' && (
            <> {translateRich('mac.access.guide', { pane: hasText(pane) ? translate(pane) : title })}</>
          )}
        </>
      }
      end={
        <>
          {on && status !== 'none' && status !== 'unknown' && (
            <Pill tone={STATUS_TONES[status]}>{translate(`mac.access.status.${status}`)}</Pill>
          )}
          {on && isOpen(status) && (
            <Button size="sm" loading={busy === id} disabled={busy !== null} onClick={onRequest}>
              {translate('mac.perm.grant')}
            </Button>
          )}
          {on && status === 'denied' && (
            <Button size="sm" variant="ghost" onClick={onOpenSettings}>
              {translate('mac.access.openSettings')}
            </Button>
          )}
          <Switch label={title} on={on} disabled={status === 'restricted' && !on} onChange={onSwitch} />
        </>
      }
    />
  );
}

/** Settings for further data that agents may use, such as the calendar. Hidden if this computer offers none. */
export function DeviceAccessSection({ device }: { device: DeviceApi }) {
  const [areas, setAreas] = useState<DeviceAccessArea[] | null>(null);
  const [error, setError] = useState<unknown>(null);
  // Without loaded areas the form has no base values. Each later answer from the device supplies
  // new ones.
  const form = usePatchForm<Record<string, boolean>>(
    areas && Object.fromEntries(areas.map(({ id, enabled }) => [id, enabled])),
  );
  const action = useDeviceAction();

  const { load, overtake } = useLoad(device, async (isLatest) => {
    try {
      const answer = await device.accessGet();
      // Checked after the wait, so that an outdated answer changes neither the error nor the
      // areas.
      if (!isLatest()) return;
      setError(null);
      setAreas(answer);
    } catch (failure) {
      // Leaves `areas` alone, so a failed reload doesn't remove a list that is already on screen.
      if (isLatest()) setError(failure);
    }
  });
  // The person may change access in the system's settings and then come back to this window.
  useWindowFocus(() => void load());
  const take = (answer: DeviceAccessArea[]) => {
    // Comes first so that a load still under way no longer counts as the latest and can't replace
    // this newer answer.
    overtake();
    setAreas(answer);
  };

  const isOn = ({ id, enabled }: DeviceAccessArea) => form.value?.[id] ?? enabled;
  useSaveBarSection({
    id: 'mac-access',
    label: translate('mac.access.title'),
    count: form.count,
    save: async () => {
      // Kept before the wait, because the person may flip another switch during the save. Only
      // what was sent is then marked as stored.
      const sent = form.patch;
      // Sends each area that is on, not just the changed ones. With the calendar already on and
      // contacts newly on, both ids are sent. If this rejects, the lines below don't run and the
      // edits stay unsaved.
      const answer = await device.accessSet((areas ?? []).filter(isOn).map(({ id }) => id));
      form.stored(sent);
      take(answer);
    },
    discard: form.reset,
  });

  if (!areas)
    return error === null ? null : (
      <SectionError error={error} title={translate('mac.access.loadFailed')} onRetry={() => void load()} />
    );
  if (areas.length === 0) return null;

  const request = (id: string) => action.run(id, async () => take(await device.accessRequest(id)));
  return (
    <>
      <SettingsGroupHead sub={translate('dev1.accessSub')}>{translate('dev1.access')}</SettingsGroupHead>
      <SettingsCard>
        {areas.map((area) => (
          <AreaLine
            key={area.id}
            area={area}
            on={isOn(area)}
            busy={action.busy}
            onSwitch={(on) => {
              form.set(area.id, on);
              // Only an open status leads to a request. For a denied area the row offers the way
              // to the system's settings instead.
              if (on && isOpen(area.status)) request(area.id);
            }}
            onRequest={() => request(area.id)}
            onOpenSettings={() => void device.accessOpenSettings(area.id).catch(() => {})}
          />
        ))}
      </SettingsCard>
      {action.error && (
        <Notice tone="error" role="alert">
          {action.error}
        </Notice>
      )}
    </>
  );
}
