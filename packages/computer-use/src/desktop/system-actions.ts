import type { ScreenSnapshot } from './snapshot';

export interface WindowEntry {
  /** The process id, since all windows of a process come to the front together. */
  id: number;
  app: string;
  title: string;
}

export interface ScreenElement {
  label?: unknown;
  role?: unknown;
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface ElementScan {
  app?: unknown;
  elements: ScreenElement[];
}

export type Button = 'left' | 'right' | 'double';

/** Actions that differ between macOS and Windows. Callers validate the values; positions are whole screen points. */
export interface SystemActions {
  snapshot(): Promise<ScreenSnapshot>;
  move(x: number, y: number): Promise<unknown>;
  click(x: number, y: number, button: Button): Promise<unknown>;
  scroll(x: number, y: number, deltaX: number, deltaY: number): Promise<unknown>;
  type(text: string): Promise<unknown>;
  press(keys: string[]): Promise<unknown>;
  launch(app: string): Promise<unknown>;
  activate(app: string): Promise<unknown>;
  focus(pid: number): Promise<unknown>;
  windows(): Promise<WindowEntry[]>;
  frontWindow(): Promise<{ app: string; title: string | null }>;
  /** Returns the controls of the app in front, including those that only text recognition finds. */
  scan(): Promise<ElementScan>;
}
