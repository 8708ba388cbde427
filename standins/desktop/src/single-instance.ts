import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, rmSync } from 'node:fs';
import { createServer, type Server } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { paths } from './paths';

type OnSecond = (argv: string[], folder: string, data: unknown) => void;

// The lock is requested synchronously, which sockets don't support. So a small program sends the message and waits.
const messenger = `
const socket = require('node:net').connect(process.argv[1]);
socket.on('connect', () => socket.end(process.argv[2]));
socket.on('data', () => process.exit(0));
socket.on('error', () => process.exit(1));
setTimeout(() => process.exit(1), 5000);`;

/** The first process of a profile gets the lock and listens. A later process only sends its arguments to the first. */
export class SingleInstance {
  #server: Server | undefined;
  #onSecond: OnSecond;

  constructor(onSecond: OnSecond) {
    this.#onSecond = onSecond;
  }

  get held(): boolean {
    return this.#server !== undefined;
  }

  request(data: unknown = {}): boolean {
    if (this.#server) return true;
    const address = addressFor(paths.get('userData'));
    if (existsSync(address)) {
      const message = JSON.stringify({ argv: process.argv, folder: process.cwd(), data });
      const { status } = spawnSync(process.execPath, ['-e', messenger, address, message], { env: {} });
      if (status === 0) return false;
      // No process has responded, so the socket is left over from one that has crashed.
      if (process.platform !== 'win32') rmSync(address, { force: true });
    }
    this.#server = createServer({ allowHalfOpen: true }, (socket) => {
      let text = '';
      socket.setEncoding('utf8');
      socket.on('data', (part) => {
        text += part;
      });
      socket.on('error', () => {});
      socket.on('end', () => {
        socket.end('ok');
        const { argv, folder, data: extra } = JSON.parse(text);
        this.#onSecond(argv, folder, extra);
      });
    });
    this.#server.on('error', (error) => console.error('[Stand-in] single instance:', error.message));
    this.#server.listen(address).unref();
    return true;
  }

  release(): void {
    this.#server?.close();
    this.#server = undefined;
  }
}

function addressFor(profile: string): string {
  // Socket paths are limited to about 100 characters, and profile paths may be longer.
  const name = `desktop-standin-${createHash('sha256').update(profile).digest('hex').slice(0, 24)}`;
  return process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), `${name}.sock`);
}
