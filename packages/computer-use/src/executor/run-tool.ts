import { homedir } from 'node:os';
import { sameTarget } from '../guards/guard-path';
import type { Tool } from '../policy/tools';
import type { ToolArguments } from '../requests';
import { desktopTools as desktop } from '../tools/all-tools';
import type { Preparation } from './prepare';

type Run = (args: ToolArguments, approvedReal: string) => unknown;

const TOOLS: Record<Tool, Run> = {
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
