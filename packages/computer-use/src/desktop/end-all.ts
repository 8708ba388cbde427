import { spawnSync } from 'node:child_process';

/** Stands in the environment of all that a program starts, also of what has left its group and its parent. */
export const MARK = 'ZAVI_BOLM_STARTED';

const COLUMNS = ['-o', 'pid=,ppid=,pgid=,stat=,command='];
/** With the environments, as macOS asks for them and as Linux does. */
const LISTS = ['-AEww', 'axeww'];
const MOST_ROUNDS = 5;

interface Process {
  pid: number;
  parent: number;
  group: number;
  command: string;
}

/** Ends a program that leads its group, and everything that it has started, as far as the system tells. */
export function endAll(pid: number, mark: string): void {
  // At once, and what it would start while the list is made could have left it by then.
  signal(-pid, 'SIGSTOP');
  for (let round = 0; round < MOST_ROUNDS; round++) {
    const others = startedBy(pid, mark).filter(({ group }) => group !== pid);
    if (round > 0 && !others.length) return;
    signal(-pid, 'SIGKILL');
    for (const other of others) signal(other.pid, 'SIGKILL');
  }
}

function startedBy(pid: number, mark: string): Process[] {
  const all = processes();
  const found = new Set(
    all.filter(({ group, command }) => group === pid || command.includes(`${MARK}=${mark}`)),
  );
  for (const { pid: parent } of found) for (const one of all) if (one.parent === parent) found.add(one);
  return [...found];
}

function processes(): Process[] {
  for (const list of LISTS) {
    const { status, stdout } = spawnSync('ps', [list, ...COLUMNS], {
      encoding: 'utf8',
      timeout: 2000,
      maxBuffer: 64 * 1024 * 1024,
    });
    if (status !== 0) continue;
    return stdout.split('\n').flatMap((line) => {
      const [, pid, parent, group, state, command = ''] =
        /^\s*(\d+)\s+(\d+)\s+(\d+)\s+(\S+)\s*(.*)$/.exec(line) ?? [];
      // What has ended already may still be listed.
      return !state || state.startsWith('Z')
        ? []
        : [{ pid: Number(pid), parent: Number(parent), group: Number(group), command }];
    });
  }
  return [];
}

function signal(pid: number, name: NodeJS.Signals): void {
  try {
    process.kill(pid, name);
  } catch {
    // It has ended by itself.
  }
}
