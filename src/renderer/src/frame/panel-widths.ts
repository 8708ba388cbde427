import { readStored, writeStored } from '@/lib/page-storage';
import { isPanelFloating } from '@/store/place/floating-panel';

/** The limits of a column's width, in layout pixels. */
export interface ResizeMeasure {
  min: number;
  max: number;
  def: number;
  /** The width that the column's current content needs. The column is never narrower, whatever width is stored. */
  least?: number;
  /** Pixels on the screen per layout pixel. */
  ratio: number;
}

export interface WidthBounds {
  min: number;
  max: number;
}

/** Makes every resizer measure again, because one column's width limits the other's. */
export const LAYOUT_EVENT = 'bolm:layout';

/** The minimum width of the conversation between the columns, in layout pixels. */
const CHAT_MIN = 420;
export const SIDEBAR_WIDTH = { key: 'bolm.sidebarWidth', min: 200, max: 420, def: 264 };
export const PANEL_WIDTH = { key: 'bolm.panelWidth', min: 320, def: 360 };

export const clampWidth = (width: number, { min, max }: WidthBounds): number =>
  Math.round(Math.min(max, Math.max(min, width)));

export function readStoredWidth(key: string): number | null {
  const text = readStored(key)?.trim();
  const width = text ? Number(text) : Number.NaN;
  return Number.isFinite(width) && width > 0 ? Math.round(width) : null;
}

export const storeWidth = (key: string, width: number | null): void =>
  writeStored(key, width === null ? null : String(Math.round(width)));

const layoutWidth = (element: HTMLElement) => element.offsetWidth || window.innerWidth;

function defaultWidth(container: HTMLElement, name: string, otherwise: number): number {
  return Number.parseFloat(getComputedStyle(container).getPropertyValue(name)) || otherwise;
}

const zoomRatio = (container: HTMLElement) =>
  container.getBoundingClientRect().width / layoutWidth(container) || 1;

const minWidthOf = (element: Element | null) =>
  element ? Number.parseFloat(getComputedStyle(element).minWidth) || 0 : 0;

const offsetOf = (container: HTMLElement, selector: string) =>
  container.querySelector<HTMLElement>(selector)?.offsetLeft ?? 0;

export function measureSidebar(shell: HTMLElement): ResizeMeasure {
  const { min, max, def } = SIDEBAR_WIDTH;
  return {
    min,
    max: Math.max(min, Math.min(max, layoutWidth(shell) - offsetOf(shell, '.sidebar') - CHAT_MIN)),
    def: defaultWidth(shell, '--bw-sidebar-width', def),
    ratio: zoomRatio(shell),
  };
}

export function measurePanel(shell: HTMLElement): ResizeMeasure {
  const { min, def } = PANEL_WIDTH;
  const width = layoutWidth(shell);
  const max = isPanelFloating()
    ? 0.92 * width
    : Math.min(0.6 * width, width - offsetOf(shell, '.area-boundary--main') - CHAT_MIN);
  return {
    min,
    max: Math.max(min, max),
    def: defaultWidth(shell, '--bw-panel-width', def),
    least: Math.max(min, minWidthOf(shell.querySelector('.panel'))),
    ratio: zoomRatio(shell),
  };
}

/** Measures the panel on the page of a board matter. It has the same default width as the side panel. */
export function measureStationPanel(page: HTMLElement): ResizeMeasure {
  const { min, def } = PANEL_WIDTH;
  const width = layoutWidth(page);
  return {
    min,
    max: Math.max(min, Math.min(0.6 * width, width - CHAT_MIN)),
    def: defaultWidth(page, '--bw-panel-width', def),
    ratio: zoomRatio(page),
  };
}

type KeyStep = { width: number } | 'reset' | null;

export function resizeKeyStep(
  key: string,
  shift: boolean,
  width: number,
  bounds: WidthBounds,
  widening: 'ArrowLeft' | 'ArrowRight',
): KeyStep {
  const step = shift ? 64 : 16;
  if (key === 'ArrowLeft' || key === 'ArrowRight')
    return { width: clampWidth(width + (key === widening ? step : -step), bounds) };
  if (key === 'Home') return { width: bounds.min };
  if (key === 'End') return { width: bounds.max };
  return key === 'Enter' ? 'reset' : null;
}
