import type { IslandAction, IslandState } from '@shared/ipc/kinds/island';
import type { ReactNode } from 'react';
import type { OverlayLang } from '../i18n-overlay';
import type { IslandText } from './texts';

export interface IslandView {
  /** The shape's accessible name. */
  label: string;
  open: boolean;
  compact: Compact;
  panel: Panel;
}

/** The closed island's content: beside and below the notch, or in a row on displays without one. */
export interface Compact {
  lead?: ReactNode;
  leadW?: number;
  trail?: ReactNode;
  trailW?: number;
  drop?: ReactNode;
  dropW?: number;
}

export interface Panel {
  h: number;
  w?: number;
  /** `lead` and `trail` are shown left and right of the notch. Displays without a notch have no room for them. */
  lead?: ReactNode;
  trail?: ReactNode;
  body: ReactNode;
}

export interface ViewContext {
  lang: OverlayLang;
  /** In ms, by the application process's clock. */
  now: number;
  /** The microphone's levels, the latest last. */
  levels: readonly number[];
  /** Whether the person has opened the island by hovering or clicking. */
  open: boolean;
  /** Whether the island is hidden for a moment. */
  aside: boolean;
  t(key: IslandText, values?: Record<string, unknown>): string;
  act(action: IslandAction): void;
}

export const nameOf = (
  { looks }: IslandState,
  { t }: ViewContext,
  id: string | null,
  name?: string | null,
): string => (id && looks[id]?.name) || name || t('island.zavi');

export const deviceWord = ({ platform }: IslandState, { t }: ViewContext): string =>
  t(platform === 'win32' ? 'island.pc' : 'island.mac');

export const keyCap = ({ settings }: IslandState): string =>
  settings.mode === 'toggle' ? settings.toggleLabel : settings.keyShort;
