/** The tools that agents can use on this computer, by how much harm they can do. */

const VIEW_TOOLS = [
  'os_screenshot',
  'os_window_list',
  'os_get_focused_window',
  'os_scan_elements',
  'os_system_info',
] as const;

const CONTROL_AUTO_TOOLS = [
  'os_mouse_move',
  'os_mouse_click',
  'os_click',
  'os_scroll',
  'os_launch_app',
  'os_window_focus',
  'os_clipboard_write',
] as const;

/** At the level `semi-auto`, these need approval, except in folders that the person opened to agents. */
const READ_TOOLS = ['os_list_files', 'os_read_file', 'os_clipboard_read'] as const;

const APPROVAL_TOOLS = [
  'os_type',
  'os_keyboard_type',
  'os_keyboard_press',
  'os_write_file',
  'os_delete_file',
  'os_run_command',
  'os_upload_file',
] as const;

export const ALL_TOOLS = [...VIEW_TOOLS, ...CONTROL_AUTO_TOOLS, ...READ_TOOLS, ...APPROVAL_TOOLS] as const;
export type Tool = (typeof ALL_TOOLS)[number];

/** Tools that still work while the screen is locked. */
const LOCKED_SCREEN_TOOLS = [
  'os_system_info',
  'os_list_files',
  'os_read_file',
  'os_write_file',
  'os_delete_file',
  'os_run_command',
] as const;

const test =
  <T extends string>(tools: readonly T[]) =>
  (tool: string): tool is T =>
    (tools as readonly string[]).includes(tool);

export const isTool = test(ALL_TOOLS);
export const isViewTool = test(VIEW_TOOLS);
export const isReadTool = test(READ_TOOLS);
export const needsApprovalAlways = test(APPROVAL_TOOLS);
export const worksWhenLocked = test(LOCKED_SCREEN_TOOLS);
