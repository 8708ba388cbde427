import type { IconName } from 'bolm-ui/icon-names';
import type { ComponentType } from 'react';
import { type TextKey, translate } from '@/lib/texts/translate';
import { getBridge, getPlatformConfig, getState, useStore } from '@/store/state';
import type { AppState } from '@/store/types';
import { lazyView } from '@/ui/lazy-view';

type SettingsGroup = 'you' | 'org' | 'device';

export interface SettingsSection {
  /** Two entries may share an id if only one of them is shown at a time, each with its own label. */
  id: string;
  group: SettingsGroup;
  label: TextKey;
  icon: IconName;
  /** More words by which the search finds the section, in both languages. */
  words: string;
  /** Without this function, the section is always shown. */
  isShown?: (state: AppState) => boolean;
  /** The page with its own heading. Other features register theirs later, and their sections are hidden until then. */
  Page?: ComponentType;
}

const inOrg = ({ contextOrgId }: AppState) => contextOrgId !== null;
const inPersonal = (state: AppState) => !inOrg(state);
const hasBridge = () => getBridge() !== undefined;

const platform = () => getPlatformConfig()?.platform;
const isMacOrWindows = () => platform() === 'darwin' || platform() === 'win32';

const OrgPage = lazyView(async () => (await import('./organisation/general-route')).OrgGeneralRoute);

/** The sections of the settings, in the order of the navigation. */
const SECTIONS: readonly SettingsSection[] = [
  {
    id: 'account',
    group: 'you',
    label: 's1.profile',
    icon: 'user',
    words:
      'konto account profil profile name e-mail email handle anrede export daten data löschen delete stimme voice abmelden sign out logout',
    Page: lazyView(async () => (await import('./profile/profile-page')).ProfilePage),
  },
  {
    id: 'security',
    group: 'you',
    label: 's1.security',
    icon: 'shield',
    words: 'sicherheit security passwort password zwei-faktor two-factor 2fa passkey',
  },
  {
    id: 'notifications',
    group: 'you',
    label: 'settings.notifications',
    icon: 'bell',
    words: 'mitteilungen notifications benachrichtigung ton sound ruhezeit quiet',
    isShown: hasBridge,
    Page: lazyView(async () => (await import('./notifications/notifications-page')).NotificationsPage),
  },
  {
    id: 'appearance',
    group: 'you',
    label: 'settings.appearance',
    icon: 'sun',
    words:
      'darstellung appearance hell dunkel dark light theme sprache language farbe colour schrift font bewegung motion',
    Page: lazyView(async () => (await import('./appearance-page')).AppearanceSettingsPage),
  },
  {
    id: 'legal',
    group: 'you',
    label: 'settings.legal',
    icon: 'fileText',
    words: 'rechtliches legal agb datenschutz privacy impressum avv terms',
  },
  {
    id: 'org',
    group: 'org',
    label: 's1.orgGeneral',
    icon: 'building',
    words: 'organisation organization org firma team logo verlassen leave löschen delete',
    isShown: inOrg,
    Page: OrgPage,
  },
  {
    id: 'org',
    group: 'org',
    label: 'settings.orgs',
    icon: 'users',
    words: 'organisation organization org firma team',
    isShown: inPersonal,
    Page: OrgPage,
  },
  {
    id: 'members',
    group: 'org',
    label: 'orgset.members',
    icon: 'users',
    words: 'mitglieder members einladen invite rollen roles',
    isShown: inOrg,
    Page: lazyView(async () => (await import('./organisation/members-page')).OrgMembersRoute),
  },
  {
    id: 'agents',
    group: 'org',
    label: 'settings.agents',
    icon: 'sparkle',
    words: 'agents agenten',
    Page: lazyView(async () => (await import('./agents-list')).SettingsAgentsList),
  },
  {
    id: 'memory',
    group: 'org',
    label: 'settings.memory',
    icon: 'memory',
    words: 'gedächtnis memory erinnerung',
  },
  {
    id: 'modules',
    group: 'org',
    label: 'settings.modules',
    icon: 'plug',
    words: 'module modules integration verbinden connect',
    isShown: inOrg,
  },
  {
    id: 'runtimes',
    group: 'org',
    label: 'settings.runtimes',
    icon: 'bolt',
    words: 'laufzeiten runtimes claude codex max openai anthropic',
    Page: lazyView(async () => (await import('./runtimes/runtimes-page')).RuntimesPage),
  },
  {
    id: 'previews',
    group: 'org',
    label: 'settings.previews',
    icon: 'globe',
    words: 'previews vorschau vorschauen website',
    Page: lazyView(async () => (await import('./previews/previews-page')).PreviewsSettingsPage),
  },
  {
    id: 'privacy',
    group: 'org',
    label: 'settings.privacy',
    icon: 'lock',
    words: 'privatsphäre privacy pseudonym anonym dsgvo gdpr',
    isShown: inOrg,
    Page: lazyView(async () => (await import('./privacy/privacy-page')).PrivacyPage),
  },
  {
    id: 'setup',
    group: 'org',
    label: 'guide.settings',
    icon: 'checklist',
    words: 'einrichtung setup checkliste checklist',
  },
  {
    id: 'mac',
    group: 'device',
    label: 'dev1.title',
    icon: 'monitor',
    words: 'mac computer pc bedienen control autostart start insel island',
    isShown: () => hasBridge() && isMacOrWindows(),
  },
  {
    id: 'mac',
    group: 'device',
    label: 'settings.thisComputer',
    icon: 'monitor',
    words: 'computer pc autostart start',
    isShown: () => hasBridge() && !isMacOrWindows() && getPlatformConfig()?.autoStart !== false,
  },
];

const pages = new Map<string, ComponentType>();

/** Registers the page of a section that belongs to another feature. */
export const registerSettingsPage = (id: string, Page: ComponentType): void => void pages.set(id, Page);

export const settingsPage = ({ id, Page }: SettingsSection): ComponentType | undefined =>
  Page ?? pages.get(id);

export const shownSections = (state: AppState): readonly SettingsSection[] =>
  SECTIONS.filter((section) => settingsPage(section) && (section.isShown?.(state) ?? true));

/**
 * Returns the sections that the person can open now; the first one always exists. The calling component also renders
 * again when the name of the current organisation changes.
 */
export function useSettingsSections(): readonly SettingsSection[] {
  // Selects a string, because a new array would cause a render with every change of the store.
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
