import { type BothLanguages, inLang } from '@shared/both-languages';
import type { Tool } from '../policy/tools';
import { lang } from '../texts';

/** The agent's intention as a phrase, for questions to the person. */
const LABELS: Record<string, BothLanguages> & Record<Tool, BothLanguages> = {
  os_screenshot: ['einen Screenshot machen', 'take a screenshot'],
  os_window_list: ['die offenen Fenster sehen', 'see the open windows'],
  os_get_focused_window: ['sehen, welches Fenster vorne ist', 'see which window is in front'],
  os_scan_elements: ['die Bedienelemente lesen', 'read the controls'],
  os_system_info: ['die Systemdaten sehen', 'see the system info'],
  os_mouse_move: ['die Maus bewegen', 'move the mouse'],
  os_mouse_click: ['klicken', 'click'],
  os_click: ['auf ein Bedienelement klicken', 'click a control'],
  os_scroll: ['scrollen', 'scroll'],
  os_type: ['Text tippen', 'type text'],
  os_keyboard_type: ['Text tippen', 'type text'],
  os_keyboard_press: ['Tasten drücken', 'press keys'],
  os_launch_app: ['eine App öffnen', 'open an app'],
  os_window_focus: ['ein Fenster nach vorne holen', 'bring a window to the front'],
  os_clipboard_read: ['die Zwischenablage lesen', 'read the clipboard'],
  os_clipboard_write: ['in die Zwischenablage schreiben', 'write to the clipboard'],
  os_list_files: ['einen Ordner ansehen', 'look at a folder'],
  os_read_file: ['eine Datei lesen', 'read a file'],
  os_write_file: ['eine Datei schreiben', 'write a file'],
  os_delete_file: ['eine Datei in den Papierkorb legen', 'move a file to the trash'],
  os_run_command: ['einen Shell-Befehl ausführen', 'run a shell command'],
  os_upload_file: ['eine Datei in die Werkstatt holen', 'bring a file into the workshop'],
  os_paste_terminal: [
    'etwas ins Terminal einfügen (wie ein Shell-Befehl)',
    'paste something into the terminal (like a shell command)',
  ],
};

export const toolLabel = (tool: string): string => inLang(lang(), LABELS[tool] ?? [tool, tool]);
