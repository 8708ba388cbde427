import { Icon } from 'bolm-ui/icon';
import { Kbd } from 'bolm-ui/kbd';
import { SidebarItem, SidebarSection } from 'bolm-ui/sidebar';
import {
  type ComponentType,
  type RefObject,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { AreaErrorBoundary } from '@/frame/area-error-boundary';
import { NavHistoryButtons } from '@/frame/nav-history-buttons';
import { useRowFocus } from '@/frame/row-focus';
import { translate } from '@/lib/texts/translate';
import { setState } from '@/store/state';
import { lazyView } from '@/ui/lazy-view';
import { onCloseSettings, onOpenSettings } from '@/ui/window-events';
import { SaveBarOutlet, SaveBarProvider, useSaveGuard } from './save-bar';
import { SETTINGS_INDEX, type SettingsEntry, settingsGroupLabel } from './section-index';
import './texts';
import './settings-view.css';

interface SettingsViewProps {
  /** Where to begin; the first section otherwise. */
  section: string | null;
  onClose: () => void;
}

const PAGES: Record<string, ComponentType> = {
  account: lazyView(async () => (await import('./profile-page')).ProfilePage),
  appearance: lazyView(async () => (await import('./appearance-page')).AppearanceSettingsPage),
};

const OVERLAYS = '[role=dialog],[role=alertdialog],[role=menu],[role=listbox],.bw-popover,.bw-dz-scrim';
const LEAVE_MS = 240;
const LEAVE_STILL_MS = 120;

const holdsText = (target: EventTarget | null) =>
  (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) && target.value !== '';

function useEscape(leave: () => void): void {
  useEffect(() => {
    const hear = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing) return;
      if (event.metaKey || event.ctrlKey || event.altKey) return;
      if (document.querySelector(OVERLAYS) || holdsText(event.target)) return;
      event.preventDefault();
      leave();
    };
    window.addEventListener('keydown', hear, true);
    return () => window.removeEventListener('keydown', hear, true);
  }, [leave]);
}

/** Fades out first; whoever asks again meanwhile asks for the same. */
function useLeave(onClose: () => void): [boolean, () => void] {
  const [leaving, setLeaving] = useState(false);
  const close = useRef(onClose);
  close.current = onClose;
  useEffect(() => {
    if (!leaving) return;
    const still = matchMedia('(prefers-reduced-motion: reduce)').matches;
    const timer = setTimeout(() => close.current(), still ? LEAVE_STILL_MS : LEAVE_MS);
    return () => clearTimeout(timer);
  }, [leaving]);
  return [leaving, useCallback(() => setLeaving(true), [])];
}

interface NavigationProps {
  shown: SettingsEntry;
  onPick: (id: string) => void;
  onBack: () => void;
}

function Navigation({ shown, onPick, onBack }: NavigationProps) {
  const list = useRef<HTMLDivElement>(null);
  const moveFocus = useRowFocus(list);
  useEffect(() => {
    list.current?.querySelector<HTMLElement>('[aria-current]')?.focus({ preventScroll: true });
  }, []);
  const groups = [...new Set(SETTINGS_INDEX.map((entry) => entry.group))];
  return (
    <nav className="d1s-nav" aria-label={translate('settings.title')}>
      <div className="side-bar">
        <div className="d1-side-title">
          <NavHistoryButtons />
        </div>
        <button type="button" className="d1s-back" onClick={onBack}>
          <Icon name="chevronLeft" size={15} />
          <span>{translate('s1.back')}</span>
          <Kbd>esc</Kbd>
        </button>
      </div>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: moves the focus among its buttons */}
      <div ref={list} className="d1s-nav-list bw-scroll" onKeyDown={moveFocus}>
        {groups.map((group) => (
          <SidebarSection key={group} title={settingsGroupLabel(group)}>
            {SETTINGS_INDEX.filter((entry) => entry.group === group).map(({ id, label, icon }) => (
              <SidebarItem
                key={id}
                data-row
                data-section={id}
                className="d1s-nav-item"
                icon={icon}
                label={translate(label)}
                current={id === shown.id}
                onClick={() => onPick(id)}
              />
            ))}
          </SidebarSection>
        ))}
      </div>
    </nav>
  );
}

/** Another font size reflows the page under the very control that set it. */
function useFocusInView(pane: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const keep = () => {
      const focused = document.activeElement;
      if (pane.current?.contains(focused)) focused?.scrollIntoView({ block: 'nearest' });
    };
    window.addEventListener('resize', keep);
    return () => window.removeEventListener('resize', keep);
  }, [pane]);
}

function SettingsPages({ section: initial, onClose }: SettingsViewProps) {
  const [chosen, setChosen] = useState(initial);
  const [leaving, leave] = useLeave(onClose);
  const pane = useRef<HTMLDivElement>(null);
  useFocusInView(pane);
  const guard = useSaveGuard();
  const shown = SETTINGS_INDEX.find(({ id }) => id === chosen) ?? SETTINGS_INDEX[0]!;
  const Page = PAGES[shown.id]!;

  const guardedLeave = useCallback(() => guard(leave), [guard, leave]);
  useEscape(guardedLeave);
  useEffect(() => onCloseSettings(guardedLeave), [guardedLeave]);
  useEffect(() => onOpenSettings((id) => guard(() => setChosen(id))), [guard]);

  useLayoutEffect(() => {
    pane.current?.scrollTo(0, 0);
    setState({ settingsOpen: shown.id });
  }, [shown.id]);

  return (
    // A region of the page and no dialog: going back and forth works here too.
    <section
      className="d1s-view"
      aria-label={translate('settings.title')}
      data-phase={leaving ? 'leave' : 'open'}
    >
      <Navigation
        shown={shown}
        onPick={(id) => id !== shown.id && guard(() => setChosen(id))}
        onBack={guardedLeave}
      />
      <section className="d1s-card" aria-label={translate(shown.label)}>
        <div ref={pane} className="d1s-pane bw-scroll">
          <AreaErrorBoundary key={shown.id} className="d1s-page">
            <Page />
          </AreaErrorBoundary>
        </div>
        <SaveBarOutlet />
      </section>
    </section>
  );
}

export const SettingsView = (props: SettingsViewProps) => (
  <SaveBarProvider>
    <SettingsPages {...props} />
  </SaveBarProvider>
);
