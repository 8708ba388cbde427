/*
 * Starts an HTTP server on the local machine and connects it to a `Service`, which holds the
 * state. Ordinary requests go to `answerRequest`, while upgrade requests go through
 * `acceptSocket`, which picks the live, screen or speech part by path. The returned object exposes
 * the service's parts, so that a test can read and steer them directly, and its `close` ends
 * everything.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { WebSocketServer } from 'ws';
import { Service, type ServiceOptions } from './hosted-service';
import { answerRequest } from './http/answer';
import { PREVIEW_DOMAIN } from './previews/previews';

function acceptSocket(service: Service, sockets: WebSocketServer) {
  return (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    const url = new URL(request.url ?? '/', 'http://localhost');
    const { dead, refuseSockets, refuseOrgs } = service.switches;
    const isScreen = url.pathname === '/ws/screen';
    const isSpeech = url.pathname === '/bolm/transcribe/stream';
    // A dead service and an unknown path look the same to the client: the connection drops without
    // an HTTP response.
    if (dead || !(isScreen || isSpeech || url.pathname === '/ws/bolm')) return void socket.destroy();
    // No token is checked here, because the recogniser expects it in the "start" message.
    if (isSpeech) return sockets.handleUpgrade(request, socket, head, (ws) => service.speech.accept(ws));
    if (isScreen) {
      // A missing, zero or unreadable `max_width` becomes 960, since `Number` turns it into 0 or
      // NaN.
      const { searchParams: asked } = url;
      return sockets.handleUpgrade(request, socket, head, (ws) =>
        service.screens.accept(ws, asked.get('ticket') ?? '', Number(asked.get('max_width')) || 960),
      );
    }
    // Applies to `/ws/bolm` alone, as the other paths have returned by now. The handshake hasn't
    // happened yet, so the refusal is written as a plain HTTP response.
    if (refuseSockets === 'early') {
      return void socket.end('HTTP/1.1 503 Service Unavailable\r\nConnection: close\r\n\r\n');
    }
    // The handshake is completed even for clients that are then refused, because a close code can
    // only be sent over an open WebSocket.
    sockets.handleUpgrade(request, socket, head, (ws) => {
      const token = url.searchParams.get('token') ?? '';
      const user = service.accounts.userOf(token);
      const asked = url.searchParams.get('org');
      // Without `org`, the person's current context applies. "personal" becomes null, and any
      // other value is taken as an organisation's id.
      const org = asked === null ? (user?.currentOrg ?? null) : asked === 'personal' ? null : asked;
      if (refuseSockets !== null) ws.close(refuseSockets);
      // The application process connects without a context, and expects another close code than the main page.
      else if (!user) ws.close(asked === null ? 4001 : 4401, 'unauthorized');
      else if (!user.emailVerified) ws.close(4401, 'email_unverified');
      else if (refuseOrgs || !service.world.belongs(user.id, org)) ws.close(4403, 'org_forbidden');
      else service.live.accept(ws, user.id, org, token);
    });
  };
}

export async function startService(options: ServiceOptions = {}) {
  const service = new Service(options);
  const server = createServer((request: IncomingMessage, response: ServerResponse) => {
    void answerRequest(service, request, response);
  });
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 16 * 1024 * 1024 });
  server.on('upgrade', acceptSocket(service, sockets));
  // Only this machine may connect, because the demo accounts and their password are public.
  await new Promise<void>((resolve, reject) => {
    // Makes the start fail, for example when the port is already in use, instead of waiting
    // forever.
    server.once('error', reject);
    server.listen(options.port ?? 0, '127.0.0.1', resolve);
  });
  const { port } = server.address() as AddressInfo;
  return {
    url: `http://127.0.0.1:${port}`,
    wsUrl: `ws://127.0.0.1:${port}`,
    /** The environment variables that make an application use this service. */
    env: {
      ZAVI_API_URL: `http://127.0.0.1:${port}`,
      ZAVI_WS_URL: `ws://127.0.0.1:${port}`,
      BOLM_STANDIN_HOSTS: `${PREVIEW_DOMAIN}=http://127.0.0.1:${port}/_previews`,
    },
    service,
    state: service.world,
    switches: service.switches,
    requests: service.log.requests,
    push: service.push,
    say: service.say,
    ask: service.ask,
    devices: service.devices,
    speech: service.speech,
    calls: service.calls,
    // `closeAllConnections` doesn't reach upgraded sockets, so these are cut first. Otherwise
    // `server.close` would keep waiting for them.
    close: async () => {
      service.close();
      service.live.cut(null);
      service.screens.cut(null);
      service.speech.cut();
      server.closeAllConnections();
      await new Promise<void>((resolve) => server.close(() => resolve()));
    },
  };
}

export type RunningService = Awaited<ReturnType<typeof startService>>;
