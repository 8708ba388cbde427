/*
 * Lists the folders in `paths` and lets the person add or remove one. Unlike the switches on this
 * page, each change goes to the device immediately and not through the save bar. The device
 * answers with the new list, which goes to `onChange`, and the rows change when the caller passes
 * it back as `paths`.
 */
import { IconButton } from 'bolm-ui/icon-button';
import { translate } from '@/lib/texts/translate';
import {
  SettingsAddRow,
  SettingsCard,
  SettingsEmpty,
  SettingsGroupHead,
  SettingsLine,
  SettingsNote,
} from '@/ui/settings-rows';
import type { DeviceAction } from './use-device-action';
import type { DeviceApi } from './use-device-settings';

interface FoldersSectionProps {
  device: DeviceApi;
  /**
   * Each path serves as the key of its row, so the list must not contain duplicates.
   */
  paths: readonly string[];
  action: DeviceAction;
  onChange: (paths: string[]) => void;
}

/** Lists the folders in which agents may read files without asking. */
export function FoldersSection({ device, paths, action, onChange }: FoldersSectionProps) {
  // Blocks adding and removing during any action that shares `action`, so two answers can't
  // overtake each other.
  const isBusy = action.busy !== null;
  return (
    <>
      <SettingsGroupHead>{translate('dev1.readPaths')}</SettingsGroupHead>
      <SettingsCard>
        {paths.map((path) => (
          <SettingsLine
            key={path}
            lead="folder"
            title={<span className="dev-path">{path}</span>}
            end={
              <IconButton
                size="sm"
                icon="x"
                label={translate('mac.readPathsRemove')}
                disabled={isBusy}
                onClick={() =>
                  action.run('read-remove', async () => onChange(await device.removeReadPath(path)))
                }
              />
            }
          />
        ))}
        {paths.length === 0 && <SettingsEmpty>{translate('dev1.readPathsEmpty')}</SettingsEmpty>}
        <SettingsAddRow
          disabled={isBusy}
          onClick={() => action.run('read-add', async () => onChange(await device.addReadPath()))}
        >
          {translate('mac.readPathsAdd')}
        </SettingsAddRow>
      </SettingsCard>
      <SettingsNote>{translate('dev1.readPathsNote')}</SettingsNote>
    </>
  );
}
