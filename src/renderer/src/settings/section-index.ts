import { type TextKey, translate } from '@/lib/texts/translate';

export type SettingsGroupId = 'you' | 'org' | 'device';

export interface SettingsEntry {
  id: string;
  group: SettingsGroupId;
  label: TextKey;
  icon: string;
  /** By which else the search finds it, in both languages. */
  words: string;
}

/** The pages of the settings, in the order of their navigation. Kept apart from them, so that they load late. */
export const SETTINGS_INDEX: readonly SettingsEntry[] = [
  {
    id: 'account',
    group: 'you',
    label: 's1.profile',
    icon: 'user',
    words: 'konto account profil profile name e-mail email handle anrede abmelden sign out logout',
  },
  {
    id: 'appearance',
    group: 'you',
    label: 'settings.appearance',
    icon: 'sun',
    words: 'darstellung appearance hell dunkel dark light theme farbe colour schrift font bewegung motion',
  },
];

const GROUP_LABELS: Record<SettingsGroupId, TextKey> = {
  you: 's1.groupYou',
  org: 'settings.groupOrg',
  device: 's1.groupDevice',
};
export const settingsGroupLabel = (group: SettingsGroupId): string => translate(GROUP_LABELS[group]);
