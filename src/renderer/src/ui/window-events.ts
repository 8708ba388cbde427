import { openModulesView } from '@/store/panels';
import type { Leaving } from './unsaved';

/** Requests that cross the page without the sender knowing who answers. */
const OPEN_SETTINGS = 'bolm:open-settings';
const CLOSE_SETTINGS = 'bolm:close-settings';
const MODULES_TAB = 'bolm:modules-tab';
const MODULES_CHANGED = 'bolm-modules-changed';
const CREATE_ORG = 'bolm-create-org';
const START_TOUR = 'bolm-tour-start';

export type ModulesTab = 'org' | 'mcp';

/** `asked` when a listener answers so. */
const fire = (name: string, detail?: string): Leaving =>
  window.dispatchEvent(new CustomEvent(name, { detail, cancelable: true })) ? 'left' : 'asked';

function listen(name: string, listener: (detail: string) => unknown): () => void {
  const heard = (event: Event) => {
    if (listener((event as CustomEvent<string>).detail) === 'asked') event.preventDefault();
  };
  window.addEventListener(name, heard);
  return () => window.removeEventListener(name, heard);
}

/** Open settings ask about unsaved edits before they turn to another section, or close. */
export const openSettings = (section: string): Leaving => fire(OPEN_SETTINGS, section);
export const onOpenSettings = (listener: (section: string) => unknown) => listen(OPEN_SETTINGS, listener);

export const closeSettings = (): Leaving => fire(CLOSE_SETTINGS);
export const onCloseSettings = (listener: () => unknown) => listen(CLOSE_SETTINGS, () => listener());

/** The dialog belongs to the context switcher. */
export const openCreateOrg = (): void => void fire(CREATE_ORG);
export const onCreateOrgRequest = (listener: () => void) => listen(CREATE_ORG, () => listener());

/** Shows the person around, also who has seen it before: once they have stopped writing, or at once when they asked for it. */
export const startTour = (why?: 'asked'): void => void fire(START_TOUR, why);
export const onStartTour = (listener: (why?: 'asked') => void) =>
  listen(START_TOUR, (why) => listener(why ? 'asked' : undefined));

// An area that this call itself brings into view isn't there yet when the event fires: it starts on this.
let pendingTab: ModulesTab | undefined;

export function openModulesTab(tab: ModulesTab = 'org'): void {
  pendingTab = tab;
  openModulesView();
  fire(MODULES_TAB, tab);
}

/** For an effect: a view that is drawn twice before it stands would find nothing the second time. */
export function takePendingModulesTab(): ModulesTab | undefined {
  const tab = pendingTab;
  pendingTab = undefined;
  return tab;
}

export const onModulesTab = (listener: (tab: ModulesTab) => void) =>
  listen(MODULES_TAB, (tab) => {
    pendingTab = undefined;
    listener(tab as ModulesTab);
  });

/** A connection or its activation has changed: whoever shows modules loads them again. */
export const notifyModulesChanged = (): void => void fire(MODULES_CHANGED);
export const onModulesChanged = (listener: () => void) => listen(MODULES_CHANGED, () => listener());
