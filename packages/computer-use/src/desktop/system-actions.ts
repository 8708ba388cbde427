import type { ScreenSnapshot } from './snapshot';

export interface WindowEntry {
  /** Of the process: its windows come to the front together. */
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

/** What differs between the systems. Whoever calls has checked the values; places are whole screen points. */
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
  /** The controls of the app in front, also those that only text recognition finds. */
  scan(): Promise<ElementScan>;
}
