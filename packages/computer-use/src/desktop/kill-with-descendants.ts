import { spawnSync } from 'node:child_process';

/** An environment variable that marks all processes a program starts, even if they leave its group and parent. */
export const MARK = 'ZAVI_BOLM_STARTED';

const COLUMNS = ['-o', 'pid=,ppid=,pgid=,stat=,command='];
/** Options for `ps` to list all processes with their environments: first those of macOS, then those of Linux. */
const LISTS = ['-AEww', 'axeww'];
const MOST_ROUNDS = 5;

interface Process {
  pid: number;
  parent: number;
  group: number;
  command: string;
}

/** Kills a program that leads its process group, and everything that it has started, as far as `ps` lists it. */
export function killWithDescendants(pid: number, mark: string): void {
  // Pause the group first: processes that it starts while they are being listed could leave it unnoticed.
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
      // Processes that have already ended may still be listed as zombies.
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
    // The process has already ended.
  }
}
