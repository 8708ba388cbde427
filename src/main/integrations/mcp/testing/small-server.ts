import { randomUUID } from 'node:crypto';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';

interface Call {
  id?: number;
  method: string;
  params?: { name?: string; arguments?: { size?: number }; cursor?: string };
}

export const EVENT = 'data: {"jsonrpc":"2.0","method":"notifications/message","params":{"data":1}}\n\n';

/** Starts a small MCP server that tests can make misbehave. */
export async function startSmallServer(port = 0) {
  const unkind = {
    /** The `Authorization` header that the server requires. */
    key: '',
    /** Name of a tool that the server refuses to run. */
    forbids: '',
    /** Milliseconds that a call takes. */
    slow: 0,
    /** The server never responds. */
    silent: false,
    /** The server responds with a web page instead of JSON. */
    page: false,
    /** The server closes the connection after a tool has run, without a response. */
    cuts: false,
    /** The server responds to calls with endless content of this media type. */
    endless: '',
    /** The whole content of each event stream, which then ends. */
    restless: '',
    /** The server responds to calls with endless events, none of which is the result. */
    chatty: false,
    /** Number of characters to add to the schema of each tool. */
    wordy: 0,
  };
  let streams = 0;
  /** Ids of the sessions that the client has ended. */
  const ended: string[] = [];
  const ran: string[] = [];
  const sessions = new Set<string>();
  const tools: { name: string; annotations?: object }[] = [
    { name: 'write' },
    { name: 'read', annotations: { readOnlyHint: true } },
    { name: 'large', annotations: { readOnlyHint: true } },
  ];

  const results: Record<string, (call: Call) => object> = {
    initialize: () => ({
      protocolVersion: '2025-06-18',
      capabilities: { tools: {} },
      serverInfo: { name: 'small', version: '1', title: 'Kleiner Server' },
    }),
    // Each page of the list has one tool.
    'tools/list': ({ params }) => {
      const at = Number(params?.cursor ?? 0);
      const inputSchema = { type: 'object', description: 'x'.repeat(unkind.wordy) };
      return { tools: [{ ...tools[at], inputSchema }], ...(tools[at + 1] && { nextCursor: String(at + 1) }) };
    },
    'tools/call': ({ params }) => {
      ran.push(params?.name ?? '');
      const size = params?.arguments?.size ?? 3;
      return {
        content: [{ type: 'text', text: params?.name === 'large' ? '"\n'.repeat(size / 2) : 'fine' }],
      };
    },
  };

  /** Number of characters sent in endless responses. */
  let flooded = 0;
  function flood(response: ServerResponse, part = 'x'.repeat(2 ** 20)) {
    const more = () => {
      while (!response.destroyed) {
        flooded += part.length;
        if (!response.write(part)) break;
      }
    };
    response.writeHead(200, { 'content-type': unkind.endless || 'text/event-stream' });
    if (unkind.endless) response.write(unkind.endless === 'application/json' ? '{"result":"' : 'data: ');
    response.on('drain', more);
    more();
  }

  async function answer(request: IncomingMessage, response: ServerResponse) {
    const end = (status: number, type: string, body = '', headers = {}) =>
      response.writeHead(status, { 'content-type': type, ...headers }).end(body);
    if (unkind.silent) return;
    if (unkind.page) return end(200, 'text/html', '<h1>401 unauthorized, timeout</h1>');
    if (unkind.key && request.headers.authorization !== unkind.key)
      return end(401, 'text/plain', `wrong: ${request.headers.authorization}`);
    if (unkind.restless && request.method === 'GET') {
      streams++;
      return end(200, 'text/event-stream', unkind.restless);
    }
    if (request.method === 'DELETE') {
      ended.push(String(request.headers['mcp-session-id']));
      return end(200, 'text/plain');
    }
    if (request.method !== 'POST') return end(405, 'text/plain');
    let body = '';
    for await (const part of request) body += part;
    const call = JSON.parse(body) as Call;
    const session = String(request.headers['mcp-session-id']);
    if (call.method !== 'initialize' && !sessions.has(session))
      return end(404, 'text/plain', 'no such session');
    if (call.id === undefined) return end(202, 'text/plain');
    if (unkind.forbids && call.params?.name === unkind.forbids) return end(403, 'text/plain', 'not you');
    const result = results[call.method]?.(call);
    if (call.method === 'tools/call') await new Promise((done) => setTimeout(done, unkind.slow));
    if (unkind.endless && call.method === 'tools/call') return flood(response);
    if (unkind.chatty && call.method === 'tools/call') return flood(response, EVENT.repeat(1000));
    if (unkind.cuts && call.method === 'tools/call') return request.socket.destroy();
    const fresh = call.method === 'initialize' ? randomUUID() : session;
    sessions.add(fresh);
    end(200, 'application/json', JSON.stringify({ jsonrpc: '2.0', id: call.id, result }), {
      'mcp-session-id': fresh,
    });
  }

  const server = createServer((request, response) => void answer(request, response));
  await new Promise<void>((done) => server.listen(port, '127.0.0.1', done));
  const { port: taken } = server.address() as AddressInfo;
  return {
    url: `http://127.0.0.1:${taken}/mcp`,
    port: taken,
    unkind,
    /** Names of the tools that have run, oldest first. */
    ran,
    flooded: () => flooded,
    streams: () => streams,
    /** Tests may change the tools at any time. */
    tools,
    ended,
    forgetSessions: () => sessions.clear(),
    async close() {
      server.closeAllConnections();
      await new Promise((done) => server.close(done));
    },
  };
}

export type SmallServer = Awaited<ReturnType<typeof startSmallServer>>;
