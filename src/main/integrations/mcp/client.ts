import { AsyncLocalStorage } from 'node:async_hooks';
import type { Client, Transport } from '@modelcontextprotocol/client';
import { isLocalAddress } from '@shared/mcp-address';
import { app } from 'electron';
import { z } from 'zod';
import { within } from '../within';
import { boundedFetch } from './bounded-fetch';
import { type ConnectProblem, connectProblem, hasCertainlyNotRun } from './failures';
import type { ToolAnswer } from './results';
import { StreamPauses } from './stream-pauses';
import { cleanTools, type McpTool } from './tools';

export const CONNECT_TIMEOUT_MS = 15_000;
const PULSE_MS = 20_000;
const MOST_PAGES = 20;
const LONGEST_NAME = 80;
/** The maximum length of the JSON that describes all tools of a server, in characters. */
const LONGEST_LIST = 8 * 1024 * 1024;
const GOODBYE_MS = 1500;
/** Time to notify the server that a request was cancelled, before the request's connections are aborted. */
const ENDS_MS = 1000;

export interface LocalClient {
  readonly tools: McpTool[];
  serverName: string | null;
  /** Loads the list of tools from the server again. */
  readTools(): Promise<void>;
  call(tool: string, values: Record<string, unknown>, timeoutMs: number): Promise<ToolAnswer>;
  /** Ends the session at the server. `gently` waits for running calls first. */
  close(gently?: boolean): Promise<void>;
}

// Loose schemas, so that the service also gets fields that this version of the MCP library doesn't know.
const toolPage = z.looseObject({
  tools: z.array(z.unknown()),
  nextCursor: z.string().optional().catch(undefined),
});
const toolAnswer = z.looseObject({});

/** Aborts a request's connections shortly after it has ended: a server may keep its stream open or send forever. */
const requestEnds = new AsyncLocalStorage<AbortSignal>();

function asRequest<T>(ask: () => Promise<T>): Promise<T> {
  const over = new AbortController();
  return requestEnds.run(over.signal, ask).finally(() => setTimeout(() => over.abort(), ENDS_MS).unref());
}

const end = (client: Client) => void client.close().catch(() => {});

/** Connects to an MCP server. `lost` is called once if the connection ends by itself. */
export async function openClient(
  address: string,
  headers: Record<string, string>,
  lost: (why: ConnectProblem) => void,
): Promise<LocalClient> {
  if (!isLocalAddress(address)) throw Object.assign(new Error('not_local'), { code: 'not_local' });
  // Loaded on demand, because most people have no local server.
  const sdk = await import('@modelcontextprotocol/client');

  const connect = async (transport: Transport) => {
    const client = new sdk.Client({ name: 'zavi-bolm', version: app.getVersion() }, { capabilities: {} });
    try {
      await within(CONNECT_TIMEOUT_MS, client.connect(transport));
      return client;
    } catch (error) {
      end(client);
      throw error;
    }
  };
  const url = new URL(address);
  const options = { requestInit: { headers }, fetch: boundedFetch() };
  const pauses = new StreamPauses();
  const http = new sdk.StreamableHTTPClientTransport(url, {
    ...options,
    reconnectionScheduler: pauses.schedule,
  });
  http.onmessage = pauses.heard;
  const send = http.send.bind(http);
  http.send = (message, given) => {
    const ends = [requestEnds.getStore(), given?.requestSignal].filter((signal) => signal !== undefined);
    return send(message, { ...given, requestSignal: AbortSignal.any(ends) });
  };
  const client = await connect(http).catch(async (first) => {
    if (connectProblem(first) !== 'not_mcp') throw first;
    // Older servers support only this transport.
    return connect(new sdk.SSEClientTransport(url, options)).catch((second) => {
      throw connectProblem(second) === 'auth_required' ? second : first;
    });
  });

  const calls = new Set<Promise<unknown>>();
  const close = async (gently = false) => {
    if (gently) await Promise.allSettled(calls);
    // Notifies the server that it needn't keep the session.
    await within(GOODBYE_MS, http.terminateSession()).catch(() => {});
    end(client);
  };

  try {
    let tools = await listTools(client);
    const { title, name } = client.getServerVersion() ?? {};
    const failed = watch(client, () => close(true), lost);
    return {
      get tools() {
        return tools;
      },
      async readTools() {
        tools = await listTools(client);
      },
      serverName: (title || name || '').trim().slice(0, LONGEST_NAME) || null,
      call(tool, values, timeout) {
        const request = { method: 'tools/call', params: { name: tool, arguments: values } };
        const answer = asRequest(() => client.request(request, toolAnswer, { timeout }));
        calls.add(answer);
        answer.catch(failed).finally(() => calls.delete(answer));
        return answer;
      },
      close,
    };
  } catch (error) {
    void close();
    throw error;
  }
}

async function listTools(client: Client): Promise<McpTool[]> {
  let tools: McpTool[] = [];
  if (!client.getServerCapabilities()?.tools) return tools;
  let cursor: string | undefined;
  for (let page = 0; page < MOST_PAGES; page++) {
    const request = { method: 'tools/list', params: { cursor } };
    const answer = await asRequest(() => client.request(request, toolPage, { timeout: CONNECT_TIMEOUT_MS }));
    tools = cleanTools([...tools, ...answer.tools]);
    if (JSON.stringify(tools).length > LONGEST_LIST)
      throw new Error('The server’s list of tools is too large');
    cursor = answer.nextCursor;
    if (!cursor) break;
  }
  return tools;
}

/**
 * Reports a lost connection soon, not only at the next call. The MCP library itself tries to reconnect, then stops
 * silently. Returns a function that must be called with the error of each failed request.
 */
function watch(client: Client, leave: () => Promise<void>, lost: (why: ConnectProblem) => void) {
  const over = (why: ConnectProblem) => {
    clearInterval(pulse);
    client.onclose = undefined;
    // This often runs within a failed request, whose abort signal must not apply to the next connection.
    requestEnds.exit(lost, why);
  };
  const isRefusal = (error: unknown) => connectProblem(error) === 'auth_required';
  const failed = async (error: unknown) => {
    // Some servers refuse only single tools. If the list of tools is refused too, the access key has expired.
    if (!isRefusal(error) || !(await listTools(client).then(() => false, isRefusal))) return;
    over('auth_required');
    // Waits for running calls, which the server accepted earlier: if they were aborted, a retry could run them twice.
    await leave();
  };
  // Some servers keep no event stream open, so only a failed ping shows that they are gone.
  const pulse = setInterval(() => void asRequest(() => client.ping()).catch(failed), PULSE_MS);
  client.onclose = () => over('unreachable');
  client.onerror = (error) => {
    // After a broken event stream, the library opens a new session, and the old one is useless.
    const isGone = /^SSE error/.test(error.message) || (!('status' in error) && hasCertainlyNotRun(error));
    // Deferred, so that the failed call gets its own error first.
    if (isGone) setImmediate(() => end(client));
  };
  return failed;
}
