import { ChoiceRow } from 'bolm-ui/choice-row';
import { Icon } from 'bolm-ui/icon';
import { useState } from 'react';
import type { Device } from '@/lib/api/devices';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { getApi, getPlatformConfig, useStore } from '@/store/state';
import { PaneChoices, PaneSection } from '@/ui/pane-rows';
import { useLoad } from '@/ui/use-load';
import { useWindowFocus } from '@/ui/use-window-focus';
import { useCol } from '../column/column-context';

const LEVELS = [
  ['off', 'eyeOff'],
  ['view', 'eye'],
  ['control', 'pointer'],
] as const;

/** Loads the person's devices whenever the page comes into view, and when the level of access changes. */
function useDevices(level: string): Device[] | null {
  const [devices, setDevices] = useState<Device[] | null>(null);
  // The person may have turned a computer on in the settings, which cover the page, or at the computer itself.
  const covered = useStore((state) => state.settingsOpen !== null);
  const { load } = useLoad(`${level} ${covered}`, async (isLatest) => {
    const answer = await getApi()!
      .listDevices()
      .catch(() => null);
    // A failed reload doesn't hide the devices that are already shown.
    if (isLatest()) setDevices((known) => answer ?? known ?? []);
  });
  useWindowFocus(() => void load());
  return devices;
}

function DeviceChoice({ level, deviceId }: { level: string; deviceId: string | null }) {
  const { patch } = useCol();
  const devices = useDevices(level);
  const choose = (id: string | null) => {
    if (id === deviceId) return;
    void patch({ os_device_id: id }, translate('ac.saved'), { os_device_id: deviceId });
  };
  return (
    <PaneSection title={translate('os.device')}>
      <PaneChoices label={translate('os.device')}>
        <ChoiceRow
          sm
          title={translate('os.deviceAuto')}
          on={deviceId === null}
          onClick={() => choose(null)}
        />
        {devices?.map(({ device_id: id, name, online }) => (
          <ChoiceRow
            key={id}
            sm
            title={`${name} · ${translate(online ? 'os.online' : 'os.offline')}`}
            on={id === deviceId}
            onClick={() => choose(id)}
          />
        ))}
      </PaneChoices>
      {devices?.length === 0 && <p className="ap-note">{translate('os.noDevice')}</p>}
      <p className="ap-note">{translate('mac.pseudo')}</p>
    </PaneSection>
  );
}

/** Lets the person choose whether the agent may view or control one of their computers, and which one. */
export function ComputerAccess({ agent }: { agent: Agent }) {
  const { detail, patch } = useCol();
  const level = agent.os_access ?? detail?.os_access ?? 'off';
  const deviceId = (agent.os_device_id === undefined ? detail?.os_device_id : agent.os_device_id) ?? null;
  // Agents can't use a computer with Linux, but access that was granted on another computer can be revoked here.
  if (getPlatformConfig()?.platform === 'linux' && level === 'off') return null;
  return (
    <>
      <PaneSection title={translate('os.title')}>
        <PaneChoices label={translate('os.title')}>
          {LEVELS.map(([next, icon]) => (
            <ChoiceRow
              key={next}
              lead={<Icon name={icon} />}
              title={translate(`os.${next}`)}
              sub={translate(`os.desc.${next}`)}
              on={next === level}
              onClick={() => {
                if (next === level) return;
                void patch(
                  { os_access: next, os_device_id: next === 'off' ? null : deviceId },
                  translate(`ac.os.now.${next}`),
                  { os_access: level, os_device_id: deviceId },
                );
              }}
            />
          ))}
        </PaneChoices>
      </PaneSection>
      {level !== 'off' && <DeviceChoice level={level} deviceId={deviceId} />}
    </>
  );
}
