import { Icon } from 'bolm-ui/icon';
import { useIgnoreHastyClicks } from 'bolm-ui/ignore-hasty-clicks';
import { Kbd } from 'bolm-ui/kbd';
import { isFocusFree } from 'bolm-ui/return-focus';
import { SidebarItem, SidebarSection } from 'bolm-ui/sidebar';
import {
  type ReactNode,
  type RefObject,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { translate } from '@/lib/texts/translate';
import { closePanel, currentPanel } from '@/store/panels';
import { contextKey } from '@/store/place/context';
import { reloadOrgs } from '@/store/session/org-list';
import { settingsShown } from '@/store/session/settings';
import { getState, useStore } from '@/store/state';
import { AreaErrorBoundary } from '@/ui/area-error-boundary';
import { isFreeEscape } from '@/ui/free-escape';
import { leaveSettings } from '@/ui/leave-settings';
import { useRowFocus } from '@/ui/row-focus';
import { useSaveGuard } from '@/ui/save/save-bar-section';
import { onCloseSettings, onOpenSettings, startTour } from '@/ui/window-events';
import { SaveBarOutlet, SaveBarProvider } from './save-bar';
import {
  type SettingsSection,
  settingsGroupLabel,
  settingsPage,
  shownSections,
  useSettingsSections,
} from './sections';
import './texts';
import './settings-view.css';

interface SettingsViewProps {
  /** The section to open first. Null opens the first one in the navigation. */
  section: string | null;
  /** Whether the settings have been closed and are fading out. */
  leaving: boolean;
  /** The buttons that go back and forward through the visited places. */
  history: ReactNode;
  onClose: () => void;
}

const CURRENT = '.d1s-nav-item[aria-current]';
const focusNavigation = () => document.querySelector<HTMLElement>(CURRENT)?.focus({ preventScroll: true });

function useEscape(leave: () => void, leaving: boolean): void {
  useEffect(() => {
    if (leaving) return;
    const hear = (event: KeyboardEvent) => {
      if (!isFreeEscape(event)) return;
      event.preventDefault();
      if (currentPanel(getState())?.kind !== 'preview') return leave();
      closePanel();
      focusNavigation();
    };
    window.addEventListener('keydown', hear, true);
    return () => window.removeEventListener('keydown', hear, true);
  }, [leave, leaving]);
}

interface NavigationProps {
  history: ReactNode;
  shown: SettingsSection;
  onPick: (id: string) => void;
  onBack: () => void;
}

function Navigation({ history, shown, onPick, onBack }: NavigationProps) {
  const list = useRef<HTMLDivElement>(null);
  const moveFocus = useRowFocus(list);
  useEffect(focusNavigation, []);
  // The section may change without a click here: by switching the organisation, or through the search or the history.
  const context = useStore((state) => state.contextOrgId);
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after each of these changes
  useEffect(() => {
    if (isFocusFree() || list.current?.contains(document.activeElement)) focusNavigation();
  }, [context, shown.id]);
  const sections = useSettingsSections();
  const groups = [...new Set(sections.map((entry) => entry.group))];
  return (
    <nav className="d1s-nav" aria-label={translate('settings.title')}>
      <div className="side-bar">
        <div className="d1-side-title">{history}</div>
        <button type="button" className="settings-back" onClick={onBack}>
          <Icon name="chevronLeft" size={15} />
          <span>{translate('s1.back')}</span>
          <Kbd>esc</Kbd>
        </button>
      </div>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only moves the focus among its buttons */}
      <div ref={list} className="settings-nav-list side-fade bw-scroll" onKeyDown={moveFocus}>
        {groups.map((group) => (
          <SidebarSection key={group} title={settingsGroupLabel(group, getState())}>
            {sections
              .filter((entry) => entry.group === group)
              .map(({ id, label, icon }) => (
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
        <div className="settings-nav-tour">
          <SidebarItem
            data-row
            className="d1s-nav-item"
            icon="sparkle"
            label={translate('tour.open')}
            title={translate('tour.openHint')}
            ref={useIgnoreHastyClicks()}
            onClick={() => leaveSettings(() => startTour('asked'))}
          />
        </div>
      </div>
    </nav>
  );
}

/** Marks the whole page for its styles: whether the settings are open, and a preview beside them. */
function useOpenMarks(leaving: boolean, side: 'preview' | undefined): void {
  useLayoutEffect(() => {
    if (leaving || !side) return;
    document.documentElement.dataset.settingsSide = side;
    return () => {
      delete document.documentElement.dataset.settingsSide;
    };
  }, [leaving, side]);
  useEffect(() => {
    if (leaving) return;
    const root = document.documentElement;
    const timer = setTimeout(() => {
      root.dataset.settings = 'open';
    });
    return () => {
      clearTimeout(timer);
      delete root.dataset.settings;
    };
  }, [leaving]);
}

/** Keeps the focused control in view when the layout changes, for example while the person changes the font size. */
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

function SettingsPages({ section: initial, leaving, history, onClose }: SettingsViewProps) {
  // When the settings open, a missing section is ignored. A section that is requested later opens as soon as it exists,
  // for example after a switch to its organisation.
  const [chosen, setChosen] = useState(() => shownSections(getState()).find(({ id }) => id === initial)?.id);
  const [animated, setAnimated] = useState(false);
  const sections = useSettingsSections();
  const pane = useRef<HTMLDivElement>(null);
  useFocusInView(pane);
  const side = useStore((state) => (currentPanel(state)?.kind === 'preview' ? 'preview' : undefined));
  useOpenMarks(leaving, side);
  // The person's role decides what they can do here, and others may have changed it.
  useEffect(() => void reloadOrgs(), []);
  const guard = useSaveGuard();
  const shown = sections.find(({ id }) => id === chosen) ?? sections[0]!;
  const Page = settingsPage(shown)!;
  // Part of the page's key, so that edits made for one organisation can't be saved in the next.
  const context = useStore((state) => (shown.group === 'org' ? contextKey(state.contextOrgId) : ''));

  const guardedLeave = useCallback(() => guard(onClose), [guard, onClose]);
  useEscape(guardedLeave, leaving);
  useEffect(() => onCloseSettings(guardedLeave), [guardedLeave]);
  useEffect(() => {
    if (!leaving) return onOpenSettings((id) => guard(() => setChosen(id)));
  }, [guard, leaving]);

  useLayoutEffect(() => {
    pane.current?.scrollTo(0, 0);
    settingsShown(shown.id);
  }, [shown.id]);

  return (
    // A region instead of a dialog, so that the buttons for going back and forward work here too.
    <section
      className="d1s-view"
      aria-label={translate('settings.title')}
      inert={leaving}
      data-phase={leaving ? 'leave' : 'open'}
      data-side={side}
    >
      <div className="titlebar-drag" />
      <Navigation
        history={history}
        shown={shown}
        onPick={(id) => {
          if (id === shown.id) return;
          guard(() => {
            setAnimated(true);
            setChosen(id);
          });
        }}
        onBack={guardedLeave}
      />
      <section className="settings-card" aria-label={translate(shown.label)}>
        <div ref={pane} className="settings-pane bw-scroll" data-anim={animated || undefined}>
          <AreaErrorBoundary key={shown.id + context} className="settings-page">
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
