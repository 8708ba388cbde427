import type { McpLocalState } from '@shared/bolm-bridge';
import { app, powerSaveBlocker } from 'electron';
import { sendTo } from '../../ipc/windows';
import { getPerson } from '../../session/session';
import { deviceName } from '../device-name';
import { ServiceLink } from '../service-link';
import { answerCall } from './answer';
import type { LocalServerConfig } from './draft';
import { fetchServerIds } from './fetch-server-ids';
import { LocalServer } from './local-server';
import { parseRequest } from './requests';
import { errorResult } from './results';
import { mcpFile, secrets } from './store';

const PUSH_MS = 50;
const PREPARE_MS = 10_000;

/** Servers by id that are connected, or should be. */
const running = new Map<string, LocalServer>();
/** Whether the person is adding a server. The service must know this computer before its first server is saved. */
let adding = false;
let blocker: number | null = null;
let push: NodeJS.Timeout | undefined;

const link = new ServiceLink('mcp', {
  hello: (userId) => ({
    link_id: mcpFile().get('linkId'),
    name: deviceName(),
    platform: process.platform,
    app_version: app.getVersion(),
    servers: serversOf(userId).map(({ id }) => ({ id, state: running.get(id)?.state ?? 'idle' })),
  }),
  heard(type, data) {
    if (type === 'connected') {
      for (const config of serversOf(link.userId)) runningServer(config).connectSoon();
      void forgetRemoved();
    }
    if (type === 'mcp.server' && (data as { deleted?: unknown } | null)?.deleted) void forgetRemoved();
    if (type === 'mcp.request') void answer(data);
  },
  changed,
});

const serversOf = (userId: string): LocalServerConfig[] =>
  mcpFile()
    .get('servers')
    .filter((server) => userId && server.userId === userId);

/** Returns the id of the signed-in person; empty until the service has sent it. */
export const currentUser = (): string => link.userId;

function runningServer(config: LocalServerConfig): LocalServer {
  let server = running.get(config.id);
  if (!server) {
    server = new LocalServer(config, secrets.get(config.id), (news) => {
      if (news) link.beat();
      changed();
    });
    running.set(config.id, server);
  }
  return server;
}

async function answer(data: unknown): Promise<void> {
  const request = parseRequest(data);
  if (!request) return;
  const id = request.request_id;
  const { userId } = link;
  const config = serversOf(userId).find((server) => server.id === request.server_id);
  const result = config
    ? await answerCall(request, runningServer(config)).catch(() => errorResult(id, 'failed'))
    : errorResult(id, 'unknown_server');
  // If someone else has signed in since, the result must not be sent over their connection.
  if (link.userId === userId) link.send('result', result);
}

export function getState(): McpLocalState {
  const file = mcpFile();
  return {
    supported: true,
    enabled: file.get('enabled'),
    keepAwake: file.get('keepAwake'),
    awakeActive: blocker !== null,
    linkId: file.get('linkId'),
    deviceName: deviceName(),
    online: link.online,
    canEncrypt: secrets.canEncrypt(),
    servers: serversOf(link.userId || getPerson()).map(({ id, name, url, headerKeys }) => {
      const { state = 'idle', lastError = null, toolsCount = null } = running.get(id) ?? {};
      return { id, name, url, headerKeys, state, lastError, toolsCount };
    }),
  };
}

export function changed(): void {
  keepAwake();
  push ??= setTimeout(() => {
    push = undefined;
    sendTo('main', 'bolm:mcp-local-state', getState());
  }, PUSH_MS);
}

/** Prevents sleep, unless the person has switched this off, because agents can call a local server at any time. */
function keepAwake(): void {
  const file = mcpFile();
  const wanted = file.get('enabled') && file.get('keepAwake') && file.get('servers').length > 0;
  if (wanted) blocker ??= powerSaveBlocker.start('prevent-app-suspension');
  else if (blocker !== null) {
    powerSaveBlocker.stop(blocker);
    blocker = null;
  }
}

export function start(): void {
  const file = mcpFile();
  if (file.get('enabled') && (adding || file.get('servers').length > 0)) link.start();
  changed();
}

export async function stop(): Promise<void> {
  adding = false;
  const goodbyes = [...running.values()].map((server) => server.stop());
  running.clear();
  await Promise.all([link.stop(), ...goodbyes]);
}

export function quit(): Promise<void> | undefined {
  clearTimeout(push);
  if (blocker !== null) powerSaveBlocker.stop(blocker);
  const hasServers = running.size > 0;
  const stopped = stop();
  return hasServers ? stopped : undefined;
}

/** Connects to the service, so that it knows this computer before a server is added. Waits ten seconds at most. */
export async function prepare(): Promise<McpLocalState> {
  if (mcpFile().get('enabled')) {
    adding = true;
    start();
    await link.whenOnline(PREPARE_MS);
  }
  return getState();
}

/** Deletes the stored settings and header values of a server. */
export function forget(id: string): void {
  secrets.delete(id);
  mcpFile().set('servers', (all) => all.filter((server) => server.id !== id));
  restart(id);
}

export function forgetAllOf(userId: string): void {
  for (const { id } of serversOf(userId)) forget(id);
}

/** Deletes the servers that the person removed on another device: agents could otherwise still use them here. */
async function forgetRemoved(): Promise<void> {
  const { userId } = link;
  const mine = serversOf(userId);
  const known = mine.length > 0 && (await fetchServerIds().catch(() => null));
  if (!known || link.userId !== userId) return;
  for (const { id } of mine) if (!known.has(id)) forget(id);
}

/** Connects to a server immediately, even during the pause before a retry. */
export const retry = (id: string): void => running.get(id)?.connectSoon();

/** Reconnects to a server after its configuration changed. Without a configuration, only disconnects it. */
export function restart(id: string, config?: LocalServerConfig): void {
  // If the server isn't removed, its running calls finish first: aborting them wouldn't undo what they have done.
  void running.get(id)?.stop(config !== undefined);
  running.delete(id);
  if (config) runningServer(config).connectSoon();
  link.beat();
  changed();
}
