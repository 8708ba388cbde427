/*
 * Shows the settings for the app's look and applies each choice at once, with no save step.
 * Palette, mode and font size are read through getters when the page opens and mirrored in local
 * state, so each choice has to update the theme and the mirror. The font size is also read again
 * when a window event announces a change. Motion comes from hooks and needs no mirror.
 */
import { setMotionMode } from 'bolm-ui/critter/motion';
import { useMotionMode, useReducedMotion } from 'bolm-ui/critter/use-critter-motion';
import { Icon } from 'bolm-ui/icon';
import { Kbd } from 'bolm-ui/kbd';
import { PALETTE_IDS, PALETTES, type PaletteColors, type PaletteId } from 'bolm-ui/theme/palettes';
import {
  type ColorMode,
  currentFontSize,
  currentMode,
  currentPalette,
  setFontSize,
  setMode,
  setPalette,
} from 'bolm-ui/theme/theme';
import { type CSSProperties, type KeyboardEvent, useEffect, useState, useSyncExternalStore } from 'react';
import { translate } from '@/lib/texts/translate';
import { isMacPlatform } from '@/ui/platform';
import { SegmentedControl } from '@/ui/segmented-control';
import {
  SettingsCard,
  SettingsField,
  SettingsGroupHead,
  SettingsNote,
  SettingsPageHead,
} from '@/ui/settings-rows';
import { PaletteMiniPreview } from './palette-preview';
import './appearance-texts';
import './appearance.css';

/** Labels of bolm-ui's font sizes. The second one is the default size. */
const FONT_STEP_KEYS = ['font.s', 'font.m', 'font.l', 'font.xl', 'font.xxl'] as const;
/**
 * Must match the name under which the event is sent, or the page would go on showing an old size.
 */
const FONT_SIZE_EVENT = 'bolm-font-size';

const paletteName = (id: PaletteId) => translate(`appearance.name.${id}`);
const paletteTag = (id: PaletteId) => translate(`appearance.tag.${id}`);

const darkQuery = () => matchMedia('(prefers-color-scheme: dark)');

/**
 * Follows the system's light or dark setting while the page is open. The snapshot is the boolean
 * `matches` and not the query, because `darkQuery` returns a new object per call, which React
 * would take for a change each time.
 */
const useSystemDark = (): boolean =>
  useSyncExternalStore(
    (changed) => {
      // One query object serves both calls, since a listener can only be removed from the object
      // it was added to.
      const query = darkQuery();
      query.addEventListener('change', changed);
      return () => query.removeEventListener('change', changed);
    },
    () => darkQuery().matches,
  );

interface PalettePickerProps {
  value: PaletteId;
  /**
   * Already resolved: `system` has to be turned into one of these two before it gets here.
   */
  scheme: 'light' | 'dark';
  onChange: (id: PaletteId) => void;
}

/**
 * Keys not listed here yield undefined, despite the declared type, and `move` lets them pass
 * untouched.
 */
const STEPS: Record<string, number> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 };

/**
 * Radio group in which Tab reaches only the chosen palette and the arrow keys choose and focus its
 * neighbours.
 */
function PalettePicker({ value, scheme, onChange }: PalettePickerProps) {
  const move = (event: KeyboardEvent<HTMLDivElement>) => {
    const step = STEPS[event.key];
    if (!step) return;
    // Keeps the arrow key from scrolling the page as well.
    event.preventDefault();
    // Wraps around at both ends. The added length is needed because `%` keeps a negative sign in
    // JavaScript. With 6 palettes, going left from index 0 gives (0 - 1 + 6) % 6 = 5, and going
    // right from 5 gives (5 + 1 + 6) % 6 = 0.
    const next = (PALETTE_IDS.indexOf(value) + step + PALETTE_IDS.length) % PALETTE_IDS.length;
    onChange(PALETTE_IDS[next]!);
    // The buttons are rendered in the order of `PALETTE_IDS`, so the same index finds the right
    // one. It can take focus even while its `tabIndex` is still -1.
    event.currentTarget.querySelectorAll<HTMLElement>('[role=radio]')[next]?.focus();
  };
  return (
    <div role="radiogroup" className="palettes" aria-label={translate('settings.palette')} onKeyDown={move}>
      {PALETTE_IDS.map((id) => {
        const colors: PaletteColors = PALETTES[id][scheme];
        const on = id === value;
        return (
          // biome-ignore lint/a11y/useSemanticElements: an input can't contain the picture and its caption
          <button
            key={id}
            type="button"
            role="radio"
            aria-checked={on}
            tabIndex={on ? 0 : -1}
            title={paletteTag(id)}
            style={{ '--palette-accent': colors.accentText } as CSSProperties}
            onClick={() => onChange(id)}
          >
            <PaletteMiniPreview c={colors} />
            <span className="palette-name">
              {paletteName(id)}
              {on && <Icon name="check" size={14} />}
            </span>
          </button>
        );
      })}
    </div>
  );
}

function SizeSample() {
  const key = isMacPlatform() ? '⌘' : 'Ctrl';
  // The hint for `0` reuses the label of the default font size.
  const hints = [
    ['+', 'appearance.bigger'],
    ['−', 'appearance.smaller'],
    ['0', 'font.m'],
  ] as const;
  return (
    <div className="size-sample">
      <p>{translate('appearance.sample')}</p>
      <div>
        {hints.map(([sign, label]) => (
          <span key={sign}>
            <Kbd>
              {key} {sign}
            </Kbd>{' '}
            {translate(label)}
          </span>
        ))}
      </div>
    </div>
  );
}

function motionHint(mode: string, reduced: boolean): string {
  // The system's wish for less motion outranks the chosen mode, and the control is disabled
  // meanwhile.
  if (reduced) return translate('settings.motionSystemHint');
  return translate(mode === 'lively' ? 'settings.motionLivelyHint' : 'settings.motionPerformanceHint');
}

export function AppearanceSettingsPage() {
  // The getters are passed, not called, so React uses them only for the initial state.
  const [palette, showPalette] = useState(currentPalette);
  const [mode, showMode] = useState(currentMode);
  const [size, showSize] = useState(currentFontSize);
  const systemDark = useSystemDark();
  const motion = useMotionMode();
  const reduced = useReducedMotion();

  useEffect(() => {
    const read = () => showSize(currentFontSize());
    window.addEventListener(FONT_SIZE_EVENT, read);
    return () => window.removeEventListener(FONT_SIZE_EVENT, read);
  }, []);

  // The palette pictures need a concrete scheme, while `mode` itself stays `system`.
  const scheme = mode === 'system' ? (systemDark ? 'dark' : 'light') : mode;
  const modes: { value: ColorMode; label: string }[] = [
    { value: 'light', label: translate('settings.themeLight') },
    { value: 'dark', label: translate('settings.themeDark') },
    { value: 'system', label: translate('settings.themeSystem') },
  ];
  return (
    <>
      <SettingsPageHead title={translate('settings.appearance')} sub={translate('appearance.sub')} />
      <SettingsGroupHead>{translate('settings.palette')}</SettingsGroupHead>
      <PalettePicker
        value={palette}
        scheme={scheme}
        onChange={(id) => {
          // The first call applies the palette, the second re-renders this page. Without it the
          // check mark would stay on the old palette.
          setPalette(id);
          showPalette(id);
        }}
      />
      <SettingsNote>
        <b>{paletteName(palette)}</b> {paletteTag(palette)}
      </SettingsNote>

      <SettingsGroupHead>{translate('appearance.view')}</SettingsGroupHead>
      <SettingsCard>
        <SettingsField
          title={translate('settings.mode')}
          sub={
            mode === 'system' &&
            translate(systemDark ? 'appearance.systemNowDark' : 'appearance.systemNowLight')
          }
        >
          <SegmentedControl
            label={translate('settings.mode')}
            options={modes}
            value={mode}
            onChange={(value) => {
              setMode(value);
              showMode(value);
            }}
          />
        </SettingsField>
        <SettingsField title={translate('settings.fontSize')}>
          <SegmentedControl
            label={translate('settings.fontSize')}
            options={FONT_STEP_KEYS.map((key, step) => ({ value: String(step), label: translate(key) }))}
            value={String(size)}
            onChange={(value) => {
              // The control works with strings, so the step goes out as text and comes back as a
              // number: picking `font.l` delivers '2' and sets size 2.
              setFontSize(Number(value));
              showSize(Number(value));
            }}
          />
        </SettingsField>
        <SizeSample />
        <SettingsField title={translate('settings.motion')} sub={motionHint(motion, reduced)}>
          <SegmentedControl
            label={translate('settings.motion')}
            disabled={reduced}
            options={[
              { value: 'lively', label: translate('settings.motionLively') },
              { value: 'performance', label: translate('settings.motionPerformance') },
            ]}
            value={motion}
            onChange={setMotionMode}
          />
        </SettingsField>
      </SettingsCard>
    </>
  );
}
