import type { ScreenSnapshot } from './desktop/snapshot';
import type { ToolArguments } from './requests';

export interface ForTerminal {
  /** The text that it may paste there; nothing else may be in the clipboard by then. */
  clipboard?: string;
}

/**
 * What the executor calls once a request has passed every check. Each operation checks the values that it takes,
 * judges its target again from a fresh snapshot, and fails with a `Refusal`.
 * `forTerminal`: the request was judged as one that reaches a terminal.
 * File operations get the real path that was judged (`approvedReal`) and do nothing when it is another one now.
 */
export interface DesktopTools {
  screenSnapshot(): Promise<ScreenSnapshot>;
  mouseMove(x: unknown, y: unknown): Promise<void>;
  mouseClick(x: unknown, y: unknown, button: unknown): Promise<void>;
  scroll(x: unknown, y: unknown, deltaX: unknown, deltaY: unknown): Promise<void>;
  keyboardType(text: unknown, forTerminal?: ForTerminal): Promise<void>;
  keyboardPress(keys: unknown, forTerminal?: ForTerminal): Promise<void>;
  launchApp(app: unknown): Promise<void>;
  getWindowList(): Promise<unknown[]>;
  focusWindow(id: unknown): Promise<void>;
  getFocusedWindow(): Promise<unknown>;
  scanElements(app: unknown): Promise<unknown>;
  clickByLabel(label: unknown, button: unknown, app: unknown): Promise<unknown>;
  /** `cwd` is the real folder that the guard has judged, the home folder when the agent names none. */
  runCommand(command: unknown, cwd: string): Promise<unknown>;

  takeScreenshot(region: unknown): Promise<unknown>;
  readClipboard(): Promise<string>;
  writeClipboard(text: unknown): Promise<void>;
  getSystemInfo(): unknown;
  listFiles(path: unknown, approvedReal: string): Promise<unknown>;
  readFile(path: unknown, approvedReal: string): Promise<unknown>;
  writeFile(path: unknown, content: unknown, approvedReal: string): Promise<unknown>;
  deleteFile(path: unknown, approvedReal: string): Promise<unknown>;
  uploadFile(args: ToolArguments, approvedReal: string): Promise<unknown>;
}
