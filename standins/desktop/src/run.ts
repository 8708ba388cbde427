import { spawn } from 'node:child_process';
import Module from 'node:module';
import { dirname } from 'node:path';
import { app, toldSystem } from './app';
import { drawForPeople } from './drawn';
import * as electron from './electron';
import { appPath } from './paths';
import { program } from './program';
import { answerRemoteControl } from './remote-control';
import { machine } from './settings';

// Packages in CommonJS ask for the host too.
const loader = Module as unknown as { _load: (name: string, ...rest: unknown[]) => unknown };
const load = loader._load;
loader._load = (name, ...rest) => (name === 'electron' ? electron : load.call(loader, name, ...rest));

// Behind a company's proxy Node's own sockets reach nobody.
Reflect.deleteProperty(globalThis, 'WebSocket');

// An installed application lies in the folder of its resources.
Object.defineProperty(process, 'resourcesPath', { value: dirname(appPath) });

// The host runs until the application quits, also while nothing is open.
const alive = setInterval(() => {}, 2 ** 30);
program.exit = (code) => {
  clearInterval(alive);
  if (toldSystem.relaunch) {
    const args = toldSystem.relaunch.args ?? process.argv.slice(2);
    const again = [...process.execArgv, process.argv[1] as string, ...args];
    spawn(process.execPath, again, { detached: true, stdio: 'ignore' }).unref();
  }
  process.exit(code);
};
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => app.quit());

if (machine.display === 'window') drawForPeople();
answerRemoteControl();
