/*
 * Shows a switch for each area of personal data and saves the complete list whenever one changes.
 * The areas come from the caller and no copy is kept here, so the switches follow the agent's
 * record. `change` passes the new list to `patch` together with the one it was based on.
 */
import { Icon } from 'bolm-ui/icon';
import { Switch } from 'bolm-ui/switch';
import { translate } from '@/lib/texts/translate';
import {
  DEVICE_ACCESS_AREAS,
  DEVICE_AREA_TEXTS,
  type DeviceArea,
  macPermissionIcons,
} from '@/ui/device-access/device-areas';
import { PaneGroup, PaneItemRow, PaneSection } from '@/ui/pane-rows';
import { useCol } from '../column/column-context';

interface DeviceAreasAccessProps {
  areas: readonly string[];
  /** Whether the agent can get photos. They are transferred through its own screen. */
  photos: boolean;
}

/** Lets the person choose which personal data on their devices the agent may request. */
export function DeviceAreasAccess({ areas, photos }: DeviceAreasAccessProps) {
  const { patch } = useCol();
  const change = (area: DeviceArea, on: boolean) => {
    // Going through the fixed list keeps the order stable, whatever order the switches are used
    // in. With `calendar` granted, switching `contacts` on keeps the first and adds the second;
    // the other areas stay out.
    const next = DEVICE_ACCESS_AREAS.filter((each) => (each === area ? on : areas.includes(each)));
    const what = translate(DEVICE_AREA_TEXTS[area].title);
    void patch({ device_access: next }, translate(on ? 'ac.access.on' : 'ac.access.off', { what }), {
      device_access: [...areas],
    });
  };
  return (
    <PaneSection title={translate('deviceAccess.title')}>
      <PaneGroup>
        {DEVICE_ACCESS_AREAS.map((area) => {
          const texts = DEVICE_AREA_TEXTS[area];
          const title = translate(texts.title);
          // This affects only the display. A granted `photos` appears as off while it isn't
          // allowed, but `change` still finds it in `areas` and keeps it when another switch is
          // used.
          const allowed = area !== 'photos' || photos;
          return (
            <PaneItemRow
              key={area}
              line
              lead={<Icon name={macPermissionIcons[area]} size={16} />}
              title={title}
              off={!allowed}
              tip={translate(allowed ? texts.hint : 'deviceAccess.photosNeedsWorkshop')}
              end={
                <Switch
                  on={allowed && areas.includes(area)}
                  onChange={(on) => change(area, on)}
                  disabled={!allowed}
                  label={title}
                />
              }
            />
          );
        })}
      </PaneGroup>
      <p className="ap-note">{translate('deviceAccess.desc')}</p>
    </PaneSection>
  );
}
