import type { ScreenSnapshot } from './desktop/snapshot';
import type { ToolArguments } from './requests';

/**
 * The operations that the executor calls once a request has passed every check. Each validates its arguments and fails
 * with a `Refusal`. Before a click or key press, they check that the facts in `inputCheck` are still true.
 * `approvedReal` is the real path that was approved. If `path` leads elsewhere by now, the operation does nothing.
 */
export interface DesktopTools {
  screenSnapshot(): Promise<ScreenSnapshot>;
  mouseMove(x: unknown, y: unknown): Promise<void>;
  mouseClick(x: unknown, y: unknown, button: unknown): Promise<void>;
  scroll(x: unknown, y: unknown, deltaX: unknown, deltaY: unknown): Promise<void>;
  keyboardType(text: unknown): Promise<void>;
  keyboardPress(keys: unknown): Promise<void>;
  launchApp(app: unknown): Promise<void>;
  getWindowList(): Promise<unknown[]>;
  focusWindow(id: unknown): Promise<void>;
  getFocusedWindow(): Promise<unknown>;
  scanElements(app: unknown): Promise<unknown>;
  clickByLabel(label: unknown, button: unknown, app: unknown): Promise<unknown>;
  /** `cwd` is the real folder that was approved, or the home folder if the agent named none. */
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
