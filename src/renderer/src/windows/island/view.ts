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

/** The closed shape: beside the notch and below it, or one after the other in the pill. */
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
  /** Beside the notch; other places have no room for it. */
  lead?: ReactNode;
  trail?: ReactNode;
  body: ReactNode;
}

export interface ViewContext {
  lang: OverlayLang;
  /** By the application process's clock. */
  now: number;
  /** Of the microphone, the latest last. */
  levels: readonly number[];
  /** The person opened the shape. */
  open: boolean;
  /** Nobody sees the shape for a moment. */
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
