/*
 * Sends requests through the real executor, once as macOS and once as Windows, and checks whether
 * each is run at once, put to the person or refused. A table's key holds the expected answers, one
 * word per permission level in order. Desktop tools and the approval service are replaced, while
 * preparation, guards and policy are the real modules. The rows share the app in front and the
 * approval mock, so they must run one after another.
 */
import { expect, test, vi } from 'vitest';

const editor = { pid: 8, name: 'Editor', bundle: '' };
const startMenu = { pid: 9, name: 'Start', bundle: 'StartMenuExperienceHost.exe' };
let front = editor;
// All desktop tools but the snapshot resolve to 'ls', so a pasting key press finds the same
// clipboard before and after approval. The empty window list likewise keeps a mouse click's target
// unchanged.
vi.mock('../tools/all-tools', () => ({
  desktopTools: new Proxy({} as Record<string, unknown>, {
    get: (_none, name) => async () => (name === 'screenSnapshot' ? { front, windows: [] } : 'ls'),
  }),
}));

type Asked = [tool: string, args?: object, app?: typeof editor];
const commands = (...list: string[]): Asked[] => list.map((command) => ['os_run_command', { command }]);

/** Ordinary requests of a working day, by what happens to them at the levels supervised, semi-auto and autonomous. */
const everywhere: Record<string, Asked[]> = {
  'asks runs runs': [
    ['os_screenshot'],
    ['os_window_list'],
    ['os_get_focused_window'],
    ['os_scan_elements', { app: 'Editor' }],
    ['os_system_info'],
    ['os_mouse_move', { x: 5, y: 5 }],
    ['os_mouse_click', { x: 5, y: 5 }],
    ['os_mouse_click', { x: 5, y: 5, button: 'right' }],
    ['os_click', { label: 'Speichern' }],
    ['os_click', { label: 'Neuer Tab', app: 'Terminal' }],
    ['os_scroll', { x: 5, y: 5, deltaY: -3 }],
    ['os_launch_app', { app: 'Kalender' }],
    ['os_window_focus', { id: 8 }],
    ['os_clipboard_write', { text: 'Guten Morgen' }],
  ],
  'asks asks runs': [
    ['os_clipboard_read'],
    ['os_type', { text: 'Guten Morgen' }],
    ['os_keyboard_press', { keys: ['enter'] }],
    ['os_keyboard_press', { keys: ['ctrl', 'v'] }],
    ...commands(
      'git status',
      'git add README.md && git commit -m "Add env docs for config.json"',
      'npm test',
      'node build.js --out dist',
      'python3 -mjson.tool data.json',
      'php -l index.html',
      'cp config.json config.js',
      'sh setup.txt',
      'npx prettier --write "src/**/*.ts"',
      'curl https://example.com/data.json -o data.json',
      'ssh build@example.com uptime',
    ),
  ],
};

/**
 * The long contents have 99,000 and 207,000 characters. They pass because `preparePath` doesn't
 * apply `MAX_COMMAND`, the limit for commands. The refused rows stay refused even at autonomous,
 * since a guard's block is returned before the level decides.
 */
const mac: Record<string, Asked[]> = {
  'asks asks runs': [
    ['os_list_files', { path: '~/Documents' }],
    ['os_read_file', { path: '~/Documents/Brief.md' }],
    ['os_write_file', { path: '~/Documents/Brief.md', content: 'Liebe Ann,\n'.repeat(9000) }],
    ['os_write_file', { path: '~/work/tidy.sh', content: '#!/bin/sh\nsh notes.txt\n'.repeat(9000) }],
    ['os_write_file', { path: '/tmp/list.csv', content: 'a;b' }],
    ['os_delete_file', { path: '~/Downloads/old.zip' }],
    ...commands(
      'ls -la ~/Documents',
      "sed -i '' 's/a/b/' ~/work/tidy.sh",
      'open ~/Documents/Brief.md',
      'find . -name "*.md" -newer README.md | head',
      'cat notes.txt | pbcopy',
      'brew list',
      'osascript -e \'tell application "Music" to pause\'',
      'tar czf ~/Desktop/work.tgz ~/work',
    ),
  ],
  'refused refused refused': [
    ['os_read_file', { path: '~/.ssh/config' }],
    ['os_read_file', { path: '~/work/.env' }],
    ['os_write_file', { path: '/etc/hosts', content: '' }],
    ...commands('cat ~/.aws/credentials', 'security find-generic-password -s mail'),
  ],
};

/**
 * The two `os_type` rows differ only in their text: typed into the Start menu, it is judged as a
 * command, so naming a protected file gets it refused. The `\\?\` path must fare like the plain
 * one to the same file.
 */
const windows: Record<string, Asked[]> = {
  'asks asks runs': [
    ['os_list_files', { path: 'C:\\Users\\Ann\\Documents' }],
    ['os_read_file', { path: 'C:\\Users\\Ann\\Documents\\Brief.md' }],
    ['os_read_file', { path: '\\\\?\\C:\\Users\\Ann\\Documents\\Brief.md' }],
    ['os_write_file', { path: 'C:\\Users\\Ann\\work\\tidy.bat', content: 'dir\r\n'.repeat(9000) }],
    ['os_delete_file', { path: 'C:\\Users\\Ann\\Downloads\\old.zip' }],
    ['os_type', { text: 'notepad\n' }, startMenu],
    ...commands(
      'Get-ChildItem C:\\Users\\Ann\\Documents',
      '(Get-Content notes.txt) -replace "a","b" | Set-Content notes.txt',
      'Get-Content notes.txt | Measure-Object -Line',
      'Copy-Item config.json C:\\Users\\Ann\\work\\config.js',
      'Start-Process notepad.exe notes.txt',
      'winget list',
      'Compress-Archive C:\\Users\\Ann\\work work.zip',
    ),
  ],
  'refused refused refused': [
    ['os_read_file', { path: 'C:\\Users\\Ann\\work\\.env' }],
    ['os_write_file', { path: 'C:\\Windows\\win.ini', content: '' }],
    ['os_write_file', { path: '~\\Downloads\\setup.exe:Zone.Identifier', content: '' }],
    ['os_read_file', { path: 'C:\\Users\\Ann\\a.txt::$DATA' }],
    ['os_type', { text: 'notepad C:\\Users\\Ann\\.ssh\\config\n' }, startMenu],
    ...commands('type C:\\Users\\Ann\\.ssh\\config', 'cmdkey /list'),
  ],
};

test.each([
  ['darwin', mac],
  ['win32', windows],
])(
  'on %s, every level lets ordinary requests through and refuses only protected places',
  async (platform, own) => {
    vi.stubEnv('ZAVI_BOLM_OS_PLATFORM', platform);
    // Constants such as `HIGHEST_LAYER` are computed when a module loads, so cached modules would
    // keep the previous platform's values. The imports must therefore follow both the stubbed
    // variable and this reset.
    vi.resetModules();
    const { provideDependencies } = await import('../testing/dependencies');
    provideDependencies({ host: { sendTo() {} } as never });
    const { executeRequest } = await import('./executor');
    const { configureApproval } = await import('../approval/remote');
    const { clearAuditLog } = await import('../audit-log');
    const { setPermissions } = await import('../policy/permissions');
    const { resetRateLimit } = await import('../policy/rate-limit');
    const api = vi.fn(async () => ({ approval: { id: 'p', state: 'approved' } }));
    configureApproval({
      api,
      token: () => 't',
      deviceId: () => 'd',
      deviceName: () => 'PC',
      lang: () => 'de',
    });

    // Each request needs a new id, because `executeNow` refuses one that has already run. The
    // count restarts for each platform, so ids such as t-1 recur and the log has to be cleared at
    // the end.
    let count = 0;
    const answerTo = async ([tool, args = {}, app = editor]: Asked) => {
      front = app;
      api.mockClear();
      // Every request that runs is counted by `trackAction`. Without the reset, this quick series
      // would add up towards the limit.
      resetRateLimit();
      const agent = { id: 'a-1', name: 'Nora' };
      const outcome = await executeRequest({ tool_use_id: `t-${++count}`, tool, args, agent }, () => null);
      // The mock approves whatever it is asked, so 'asks' also means that the request got through
      // the checks after the approval. An error counts first: asked but then refused is 'refused'.
      return 'error' in outcome ? 'refused' : api.mock.calls.length > 0 ? 'asks' : 'runs';
    };
    for (const table of [everywhere, own]) {
      for (const [expected, list] of Object.entries(table)) {
        for (const asked of list) {
          const answers: string[] = [];
          for (const level of ['supervised', 'semi-auto', 'autonomous'] as const) {
            setPermissions({ level });
            answers.push(await answerTo(asked));
          }
          // For `os_screenshot`, the answers join to 'asks runs runs'. A soft failure lets the
          // remaining rows and the clearing of the log still run. The label is cut because some
          // contents are huge.
          expect.soft(answers.join(' '), JSON.stringify(asked).slice(0, 200)).toBe(expected);
        }
      }
    }
    // The next platform's run uses the same log file.
    await clearAuditLog();
  },
);
