import { openModulesView } from '@/store/panels';
import type { Leaving } from './unsaved';

/** Events that connect distant parts of the page. */
const OPEN_SETTINGS = 'bolm:open-settings';
const CLOSE_SETTINGS = 'bolm:close-settings';
const MODULES_TAB = 'bolm:modules-tab';
const MODULES_CHANGED = 'bolm-modules-changed';
const CREATE_ORG = 'bolm-create-org';
const START_TOUR = 'bolm-tour-start';

export type ModulesTab = 'org' | 'mcp';

/** Dispatches an event. Returns `asked` if a listener has returned that. */
const fire = (name: string, detail?: string): Leaving =>
  window.dispatchEvent(new CustomEvent(name, { detail, cancelable: true })) ? 'left' : 'asked';

function listen(name: string, listener: (detail: string) => unknown): () => void {
  const handle = (event: Event) => {
    if (listener((event as CustomEvent<string>).detail) === 'asked') event.preventDefault();
  };
  window.addEventListener(name, handle);
  return () => window.removeEventListener(name, handle);
}

/** Shows a section of the settings. If they are already open, they ask about unsaved edits first. */
export const openSettings = (section: string): Leaving => fire(OPEN_SETTINGS, section);
export const onOpenSettings = (listener: (section: string) => unknown) => listen(OPEN_SETTINGS, listener);

export const closeSettings = (): Leaving => fire(CLOSE_SETTINGS);
export const onCloseSettings = (listener: () => unknown) => listen(CLOSE_SETTINGS, () => listener());

/** Opens the dialog for a new organisation, which is part of the context switcher. */
export const openCreateOrg = (): void => void fire(CREATE_ORG);
export const onCreateOrgRequest = (listener: () => void) => listen(CREATE_ORG, () => listener());

/** Starts the tour, even if the person has seen it: immediately if they `asked` for it, else once they stop writing. */
export const startTour = (why?: 'asked'): void => void fire(START_TOUR, why);
export const onStartTour = (listener: (why?: 'asked') => void) =>
  listen(START_TOUR, (why) => listener(why ? 'asked' : undefined));

// The tab with which the modules view starts: a view that `openModulesTab` has only just opened misses the event.
let pendingTab: ModulesTab | undefined;

export function openModulesTab(tab: ModulesTab = 'org'): void {
  pendingTab = tab;
  openModulesView();
  fire(MODULES_TAB, tab);
}

/**
 * Returns the tab with which the modules view should start, and clears it. Call it in an effect, because a component
 * can render twice before it is mounted.
 */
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

/** Makes all views that show modules reload them, after a connection or its activation has changed. */
export const notifyModulesChanged = (): void => void fire(MODULES_CHANGED);
export const onModulesChanged = (listener: () => void) => listen(MODULES_CHANGED, () => listener());
