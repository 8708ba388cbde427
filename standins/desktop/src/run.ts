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

// CommonJS packages also load `electron`. They don't go through the hooks for ES modules.
const loader = Module as unknown as { _load: (name: string, ...rest: unknown[]) => unknown };
const load = loader._load;
loader._load = (name, ...rest) => (name === 'electron' ? electron : load.call(loader, name, ...rest));

// Removes Node's WebSocket, which ignores the system's proxy. The application must use Electron's.
Reflect.deleteProperty(globalThis, 'WebSocket');

// As in an installed application, the app's folder is inside the resources folder.
Object.defineProperty(process, 'resourcesPath', { value: dirname(appPath) });

// Electron keeps running until the application quits, even without open windows.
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
