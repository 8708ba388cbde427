/*
 * Tests the local rules for tools: the decision at each permission level, the limit per minute,
 * the repair and inheritance of stored permissions, and the locked screen. The modules under test
 * keep state between calls, so the action count, the lock and the clock are reset after each test.
 * The test of older permissions loads fresh modules instead.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { provideDependencies } from '../testing/dependencies';
import { checkToolPermission } from './decision';
import { getPermissions, type OSModePermissions, setPermissions } from './permissions';
import { resetRateLimit, trackAction } from './rate-limit';
import { lockedScreenBlock, setScreenLocked } from './screen-lock';
import { ALL_TOOLS } from './tools';

// Must run before the first call of `getPermissions`, which opens the settings file through these
// dependencies and then keeps it.
provideDependencies();
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  resetRateLimit();
  setScreenLocked(false);
});

type Case = [tool: string, access: string | undefined, context: object, decisions: string];

// The decisions at the levels supervised, semi-auto and autonomous, in this order.
test.each<Case>([
  ['os_screenshot', undefined, {}, 'ask auto auto'],
  ['os_screenshot', 'view', {}, 'ask auto auto'],
  ['os_screenshot', 'off', {}, 'denied denied denied'],
  ['os_clipboard_read', 'view', {}, 'denied denied denied'],
  ['os_click', 'control', {}, 'ask auto auto'],
  ['os_click', 'control', { asShell: true }, 'ask ask auto'],
  ['os_read_file', 'anything', {}, 'ask ask auto'],
  ['os_read_file', 'control', { readAllowed: true }, 'ask auto auto'],
  ['os_clipboard_read', 'control', {}, 'ask ask auto'],
  ['os_write_file', 'control', { readAllowed: true }, 'ask ask auto'],
  ['os_run_command', undefined, {}, 'ask ask auto'],
  ['os_screen_ui', 'control', {}, 'denied denied denied'],
  ['constructor', 'off', {}, 'denied denied denied'],
])('at the three levels, %s with access %s %o leads to: %s', (tool, access, context, decisions) => {
  // Each level is stored before the decision, because `checkToolPermission` reads it from the
  // settings. The three results are joined, for example to `ask ask auto`.
  const decided = (['supervised', 'semi-auto', 'autonomous'] as const).map((level) => {
    setPermissions({ level });
    return checkToolPermission(tool, access, context).decision;
  });
  expect(decided.join(' ')).toBe(decisions);
});

test('the limit counts the actions of exactly the last minute', () => {
  const click = () => checkToolPermission('os_click');
  // One action at 0 ms and 29 at 1 ms make 30, which reaches the default limit.
  trackAction();
  vi.advanceTimersByTime(1);
  for (let run = 1; run < 30; run++) trackAction();
  expect(click()).toMatchObject({
    decision: 'denied',
    reason: { message: 'Zu viele Aktionen (mehr als 30 pro Minute). Kurz warten.' },
  });
  // At 60,000 ms the first action is exactly one minute old and still counts.
  vi.advanceTimersByTime(59_999);
  expect(click().decision).toBe('denied');
  // The computer's clock may be set back.
  vi.setSystemTime(Date.now() - 3_600_000);
  // At 60,001 ms the first action drops out and 29 remain. This must work although the date is now
  // an hour earlier, so the limit can't rest on `Date`.
  vi.advanceTimersByTime(1);
  expect(click().decision).toBe('auto');
});

test('invalid permissions are repaired before they are stored', () => {
  const folders = Array.from({ length: 60 }, (_, n) => `/folder/${n}`);
  const saved = (patch: object) => setPermissions(patch as Partial<OSModePermissions>);
  expect(getPermissions()).toMatchObject({ maxActionsPerMinute: 30, workWhenLocked: false, screenUi: true });
  expect(saved({ level: 'SUPERVISED' }).level).toBe('semi-auto');
  // 0 and `x` fall back to the default of 30. 0.4 is rounded to 0 and then raised to 1, 500 is cut
  // to 120, and -5 is raised to 1.
  expect([0, 'x', 0.4, 500, -5].map((n) => saved({ maxActionsPerMinute: n }).maxActionsPerMinute)).toEqual([
    30, 30, 1, 120, 1,
  ]);
  // The relative path and the duplicate are dropped before the cut to 50, so neither takes a
  // place.
  expect(saved({ readAllowedPaths: ['here', folders[0], ...folders] }).readAllowedPaths).toEqual(
    folders.slice(0, 50),
  );
  // These two fields aren't coerced: a string or a number is replaced by the default, whatever it
  // seems to mean.
  expect(saved({ workWhenLocked: 'true', screenUi: 0 })).toMatchObject({
    workWhenLocked: false,
    screenUi: true,
  });
  expect(saved({ screenUi: false }).blockedPaths).toContain('/System');
});

test('restrictions from the older, shared permissions still apply to everyone', async () => {
  // `permissions.ts` keeps its opened file in a module variable. Both modules are imported again
  // below, so that the new copy gets the dependencies provided here.
  vi.resetModules();
  const older = {
    level: 'supervised',
    blockedPaths: ['/closed'],
    readAllowedPaths: ['/open'],
    maxActionsPerMinute: 5,
  };
  const files = { device: { firstUserId: 'nobody' }, 'os-mode': { osPermissions: older } };
  const { provideDependencies } = await import('../testing/dependencies');
  provideDependencies({}, files);
  const { getPermissions, setPermissions } = await import('./permissions');
  // The stricter level, the blocked folder and the lower limit are inherited, but the folder
  // opened for reading isn't.
  expect(getPermissions()).toMatchObject({ ...older, readAllowedPaths: [] });
  setPermissions({ level: 'autonomous' });
  // The person has their own permissions by now, yet a path added to the older ones still takes
  // effect, because they are merged in on every read. `/closed`, which is in both lists, appears
  // once.
  older.blockedPaths.push('/closed by hand');
  expect(getPermissions()).toMatchObject({
    level: 'autonomous',
    blockedPaths: ['/closed', '/closed by hand'],
  });
});

test('on a locked screen, only tools that need no screen work', () => {
  expect(lockedScreenBlock('os_screenshot')).toBeNull();
  setScreenLocked(true);
  // `filter` keeps the order of `ALL_TOOLS`, so this list has to follow that order.
  expect(ALL_TOOLS.filter((tool) => !lockedScreenBlock(tool))).toEqual([
    'os_system_info',
    'os_list_files',
    'os_read_file',
    'os_write_file',
    'os_delete_file',
    'os_run_command',
  ]);
  expect(lockedScreenBlock('os_screen_ui')?.message).toContain('gesperrt');
});
