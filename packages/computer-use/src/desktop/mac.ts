import { setTimeout as wait } from 'node:timers/promises';
import { IS_MAC } from '../platform';
import { inOneLanguage, Refusal } from '../refusal';
import { ONLY_MAC, runHelper, typingMs } from './helpers';
import {
  activateScript,
  FRONT_APP_SCRIPT,
  FRONT_TITLE_SCRIPT,
  focusScript,
  SNAPSHOT_SCRIPT,
  WINDOWS_SCRIPT,
} from './mac-scripts';
import { runProgram } from './programs';
import { snapshotOf } from './snapshot';
import type { ElementScan, SystemActions } from './system-actions';

const MIB = 1024 * 1024;
/** How often to check whether an app has come to the front. */
const MOST_LOOKS = 5;

async function run(program: string, args: string[], timeoutMs: number, maxBytes = MIB): Promise<string> {
  if (!IS_MAC) throw ONLY_MAC;
  const { stdout, stderr, problem } = await runProgram(program, args, { timeoutMs, maxBytes });
  if (problem) throw stderr.trim() ? inOneLanguage(stderr.trim()) : problem;
  return stdout.trim();
}

const script = (text: string, timeoutMs: number) => run('osascript', ['-e', text], timeoutMs);

/** Rejects a path: `open` would launch whatever is there, but agents may only launch installed apps. */
function installedApp(name: string): string {
  if (/[/:]/.test(name))
    throw new Refusal(
      'app: Name einer installierten App erwartet, kein Pfad',
      'app: the name of an installed app is expected',
    );
  return name;
}

export const macActions: SystemActions = {
  snapshot: async () =>
    snapshotOf(
      JSON.parse(await run('osascript', ['-l', 'JavaScript', '-e', SNAPSHOT_SCRIPT], 5000, 4 * MIB)),
    ),
  move: (x, y) => runHelper('os-input', ['move', x, y]),
  click: (x, y, button) => runHelper('os-input', ['click', x, y, button]),
  scroll: (x, y, deltaX, deltaY) => runHelper('os-input', ['scroll', x, y, deltaX, deltaY]),
  // The text is passed on standard input: as an argument, a password would appear in lists and logs of processes.
  type: (text) => runHelper('os-input', ['type'], typingMs(text), text),
  press: (keys) => runHelper('os-input', ['press', ...keys]),
  launch: async (app) => run('open', ['-a', installedApp(app)], 10_000),
  async activate(app) {
    const answer = await script(activateScript(installedApp(app)), 3000);
    const id = /^id (.+)/.exec(answer)?.[1];
    // macOS may keep the app in the background without reporting an error.
    for (let looks = 0; id && (await macActions.snapshot()).front?.bundle !== id; looks++) {
      if (looks === MOST_LOOKS) throw new Refusal('bleibt im Hintergrund', 'stays in the background');
      await wait(100);
    }
    return answer;
  },
  focus: (pid) => script(focusScript(pid), 5000),
  async windows() {
    const lines = (await script(WINDOWS_SCRIPT, 10_000)).split('\n').filter(Boolean);
    return lines.map((line) => {
      const [id = '', app, title = ''] = line.split('||');
      return { id: Number.parseInt(id, 10) || 0, app: app || 'Unknown', title };
    });
  },
  async frontWindow() {
    const app = await script(FRONT_APP_SCRIPT, 3000);
    // An app without windows has no title.
    return { app, title: await script(FRONT_TITLE_SCRIPT, 3000).catch(() => null) };
  },
  scan: async () => (await runHelper('scan-elements', ['--ocr'], 20_000)) as ElementScan,
};
