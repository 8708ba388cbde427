import type { ScreenSnapshot } from './desktop/snapshot';
import type { ToolArguments } from './requests';

/**
 * What the executor calls once a request has passed every check. Each operation checks the values that it takes,
 * judges its target again from a fresh snapshot, and fails with a short German text for the agent.
 * `terminalKnown`: the request was judged as one that may reach a terminal in front.
 * File operations get the real path that was judged (`approvedReal`) and do nothing when it is another one now.
 */
export interface DesktopTools {
  screenSnapshot(): Promise<ScreenSnapshot>;
  mouseMove(x: unknown, y: unknown): Promise<void>;
  mouseClick(x: unknown, y: unknown, button: unknown, terminalKnown?: boolean): Promise<void>;
  scroll(x: unknown, y: unknown, deltaX: unknown, deltaY: unknown): Promise<void>;
  keyboardType(text: unknown, terminalKnown?: boolean): Promise<void>;
  keyboardPress(keys: unknown, terminalKnown?: boolean): Promise<void>;
  launchApp(app: unknown): Promise<void>;
  getWindowList(): Promise<unknown[]>;
  focusWindow(id: unknown): Promise<void>;
  getFocusedWindow(): Promise<unknown>;
  scanElements(app: unknown): Promise<unknown>;
  clickByLabel(label: unknown, button: unknown, app: unknown, terminalKnown?: boolean): Promise<unknown>;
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
