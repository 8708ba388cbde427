import type { ComponentType } from 'react';
import { type TextKey, translate } from '@/lib/texts/translate';
import { getState, useStore } from '@/store/state';
import type { AppState } from '@/store/types';
import { lazyView } from '@/ui/lazy-view';

export type SettingsGroup = 'you' | 'org' | 'device';

export interface SettingsSection {
  /** Two entries may share one: which of them is shown then says what it is called at the moment. */
  id: string;
  group: SettingsGroup;
  label: TextKey;
  icon: string;
  /** By which else the search finds it, in both languages. */
  words: string;
  /** Always, unless this says no. */
  isShown?: (state: AppState) => boolean;
  /** Draws its own head. */
  Page: ComponentType;
}

/** The pages of the settings, in the order of their navigation. */
const SECTIONS: readonly SettingsSection[] = [
  {
    id: 'account',
    group: 'you',
    label: 's1.profile',
    icon: 'user',
    words: 'konto account profil profile name e-mail email handle anrede abmelden sign out logout',
    Page: lazyView(async () => (await import('./profile-page')).ProfilePage),
  },
  {
    id: 'appearance',
    group: 'you',
    label: 'settings.appearance',
    icon: 'sun',
    words: 'darstellung appearance hell dunkel dark light theme farbe colour schrift font bewegung motion',
    Page: lazyView(async () => (await import('./appearance-page')).AppearanceSettingsPage),
  },
];

export const shownSections = (state: AppState): readonly SettingsSection[] =>
  SECTIONS.filter(({ isShown }) => isShown?.(state) ?? true);

/** What the person can open at the moment; the first entry is there at all times. Also tells of another organisation. */
export function useSettingsSections(): readonly SettingsSection[] {
  // A list would be a new value with every write of the store.
  useStore((state) => [orgName(state), ...shownSections(state).map(({ label }) => label)].join());
  return shownSections(getState());
}

function orgName({ contextOrgId, orgs, profile }: AppState): string {
  if (contextOrgId === null) return translate('org.personal');
  const org = orgs.find(({ id }) => id === contextOrgId) ?? profile?.current_org;
  return org?.name || translate('settings.groupOrg');
}

export const settingsGroupLabel = (group: SettingsGroup, state: AppState): string =>
  group === 'org' ? orgName(state) : translate(group === 'you' ? 's1.groupYou' : 's1.groupDevice');
