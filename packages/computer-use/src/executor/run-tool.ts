import { homedir } from 'node:os';
import { sameTarget } from '../guards/guard-path';
import type { Tool } from '../policy/tools';
import type { ToolArguments } from '../requests';
import { desktopTools as desktop } from '../tools/all-tools';
import type { Preparation } from './prepare';

/** The arguments that each tool reads. Those of `os_screen_ui` are read by the page that shows the hints. */
const ARGUMENTS = {
  os_screenshot: ['region'],
  os_window_list: [],
  os_get_focused_window: [],
  os_scan_elements: ['app'],
  os_system_info: [],
  os_mouse_move: ['x', 'y'],
  os_mouse_click: ['x', 'y', 'button'],
  os_click: ['label', 'button', 'app'],
  os_scroll: ['x', 'y', 'deltaX', 'deltaY'],
  os_type: ['text'],
  os_keyboard_type: ['text'],
  os_keyboard_press: ['keys'],
  os_launch_app: ['app'],
  os_window_focus: ['id'],
  os_clipboard_read: [],
  os_clipboard_write: ['text'],
  os_list_files: ['path'],
  os_read_file: ['path'],
  os_write_file: ['path', 'content'],
  os_delete_file: ['path'],
  os_run_command: ['command', 'cwd'],
  os_upload_file: ['path', 'upload_url', 'max_bytes'],
  os_screen_ui: [
    'op',
    'id',
    'kind',
    'ttl',
    'rect',
    'side',
    'corner',
    'tone',
    'title',
    'subtitle',
    'label',
    'text',
    'actions',
    'body',
    'value',
  ],
} as const satisfies Record<Tool | 'os_screen_ui', readonly string[]>;

type Run<T extends Tool> = (
  args: { readonly [Name in (typeof ARGUMENTS)[T][number]]?: unknown },
  approvedReal: string,
) => unknown;

const TOOLS: { [T in Tool]: Run<T> } = {
  os_screenshot: ({ region }) => desktop.takeScreenshot(region),
  os_window_list: async () => ({ windows: await desktop.getWindowList() }),
  os_get_focused_window: () => desktop.getFocusedWindow(),
  os_scan_elements: ({ app }) => desktop.scanElements(app),
  os_system_info: () => desktop.getSystemInfo(),
  os_mouse_move: async ({ x, y }) => {
    await desktop.mouseMove(x, y);
    return { ok: true, x, y };
  },
  os_mouse_click: async ({ x, y, button = 'left' }) => {
    await desktop.mouseClick(x, y, button);
    return { ok: true, x, y, button };
  },
  os_click: ({ label, button, app }) => desktop.clickByLabel(label, button, app),
  os_scroll: async ({ x, y, deltaX, deltaY }) => {
    await desktop.scroll(x, y, deltaX, deltaY);
    return { ok: true };
  },
  os_type: type,
  os_keyboard_type: type,
  os_keyboard_press: async ({ keys }) => {
    await desktop.keyboardPress(keys);
    return { ok: true, keys };
  },
  os_launch_app: async ({ app }) => {
    await desktop.launchApp(app);
    return { ok: true, app };
  },
  os_window_focus: async ({ id }) => {
    await desktop.focusWindow(id);
    return { ok: true, id };
  },
  os_clipboard_read: async () => ({ content: await desktop.readClipboard() }),
  os_clipboard_write: async ({ text }) => {
    await desktop.writeClipboard(text);
    return { ok: true };
  },
  os_list_files: ({ path }, real) => desktop.listFiles(path, real),
  os_read_file: ({ path }, real) => desktop.readFile(path, real),
  os_write_file: ({ path, content }, real) => desktop.writeFile(path, content, real),
  os_delete_file: ({ path }, real) => desktop.deleteFile(path, real),
  os_run_command: ({ command, cwd }, judged) =>
    desktop.runCommand(command, judged ? sameTarget(cwd, judged) : homedir()),
  os_upload_file: (args, real) => desktop.uploadFile(args, real),
};

async function type({ text }: ToolArguments) {
  await desktop.keyboardType(text);
  return { ok: true, typed: String(text).length };
}

export const runTool = async (tool: Tool, args: ToolArguments, prepared: Preparation): Promise<unknown> =>
  TOOLS[tool](args, prepared.approvedReal ?? '');

/** Returns the arguments to log. Those that the tool ignores could mislead the person. Unknown tools never run. */
export function argumentsForLog(tool: string, args: ToolArguments): ToolArguments {
  if (!Object.hasOwn(ARGUMENTS, tool)) return args;
  const names: readonly string[] = ARGUMENTS[tool as Tool];
  return Object.fromEntries(Object.entries(args).filter(([name]) => names.includes(name)));
}
