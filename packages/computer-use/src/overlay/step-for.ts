/*
 * Turns a tool call into the small step that the capsule shows. The tool's name selects a table or
 * a special case, and that alone decides which argument may be shown, if any. Texts that are shown
 * pass through length limits, and an unknown tool becomes `other` without any details.
 */
import type { CapsuleStep, StepKind } from '@shared/capsule/step';

const MAX_TARGET = 40;
const MAX_KEYS = 5;
const MAX_KEY = 12;

type Arguments = Readonly<Record<string, unknown>>;

/** Steps that are shown without any of their arguments, because typed texts and commands may contain secrets. */
const SILENT: Record<string, StepKind> = {
  os_screenshot: 'screenshot',
  os_window_list: 'windows',
  os_get_focused_window: 'focused',
  os_system_info: 'system',
  os_mouse_move: 'move',
  os_mouse_click: 'click',
  os_scroll: 'scroll',
  os_type: 'type',
  os_keyboard_type: 'type',
  os_window_focus: 'focus',
  os_clipboard_read: 'clipboardRead',
  os_clipboard_write: 'clipboardWrite',
  os_run_command: 'command',
};

const WITH_APP: Record<string, StepKind> = { os_scan_elements: 'scan', os_launch_app: 'launch' };

const WITH_PATH: Record<string, StepKind> = {
  os_list_files: 'listFiles',
  os_read_file: 'readFile',
  os_write_file: 'writeFile',
  os_delete_file: 'deleteFile',
  os_upload_file: 'uploadFile',
};

export function stepFor(tool: string, args: unknown): CapsuleStep {
  // `typeof null` is `'object'` too, hence the second check. Missing arguments become an empty
  // object, so the lookups below yield undefined instead of throwing.
  const given: Arguments = typeof args === 'object' && args ? (args as Arguments) : {};
  // The order matters little, but `Object.hasOwn` does: a plain lookup of `constructor` would find
  // an inherited function and use it as the kind.
  if (Object.hasOwn(SILENT, tool)) return { kind: SILENT[tool]! };
  if (Object.hasOwn(WITH_APP, tool)) return about(WITH_APP[tool]!, clean(given.app));
  if (Object.hasOwn(WITH_PATH, tool)) return about(WITH_PATH[tool]!, baseName(given.path));
  if (tool === 'os_click') {
    const label = clean(given.label);
    return about(label ? 'clickLabel' : 'click', label);
  }
  if (tool === 'os_keyboard_press') return pressed(given.keys);
  if (tool === 'os_screen_ui') return { kind: given.kind === 'ask' ? 'ask' : 'show' };
  return { kind: 'other' };
}

const about = (kind: StepKind, target: string): CapsuleStep => (target ? { kind, target } : { kind });

function clean(value: unknown): string {
  if (typeof value !== 'string') return '';
  const text = value.replace(/\s+/g, ' ').trim();
  // The ellipsis counts towards the limit: 50 characters become 39 plus `…`, which makes 40.
  return text.length > MAX_TARGET ? `${text.slice(0, MAX_TARGET - 1)}…` : text;
}

function baseName(path: unknown): string {
  if (typeof path !== 'string') return '';
  // Separators at the end go first, or `/a/b/` would yield an empty name. For `/` nothing remains,
  // so the whole path is shown instead.
  const name = path
    .trim()
    .replace(/[/\\]+$/, '')
    .split(/[/\\]/)
    .pop();
  return clean(name || path);
}

function pressed(value: unknown): CapsuleStep {
  // Filtering comes before the cut, so entries that aren't strings don't use up one of the five
  // places.
  const names = Array.isArray(value) ? value.filter((key) => typeof key === 'string') : [];
  const keys = names.slice(0, MAX_KEYS).map((key) => key.slice(0, MAX_KEY));
  return keys.length > 0 ? { kind: 'keys', keys } : { kind: 'keys' };
}
