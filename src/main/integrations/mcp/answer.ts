import { serviceNow } from '@shared/service-clock';
import { within } from '../within';
import { CONNECT_TIMEOUT_MS, type LocalClient } from './client';
import { type CallFailure, classifyFailure, hasCertainlyNotRun, lostConnection } from './failures';
import type { LocalServer } from './local-server';
import { callBudget, type McpRequest } from './requests';
import { errorResult, type McpResult, okResult } from './results';
import { isRepeatable } from './tools';

/** The least time for connecting to a server, and for calling its tool. With less, neither would succeed. */
const SHORTEST_MS = 1000;

/** Longer tool names are cut in the log. They belong to no tool, because `cleanTools` drops tools with such names. */
const LONGEST_TOOL = 128;

/** Removes line breaks, so that an agent can't forge log entries with the name of a tool. */
const oneLine = (text: string) => text.replace(/[\p{Cc}\u2028\u2029]+/gu, ' ');

/** Calls a tool of an MCP server for an agent, within the time that the agent waits. */
export async function answerCall(request: McpRequest, server: LocalServer): Promise<McpResult> {
  const start = Date.now();
  const end = start + callBudget(request, serviceNow());
  const left = () => end - Date.now();
  const { request_id: id, tool, arguments: values } = request;

  const done = (outcome: string, result: McpResult) => {
    const what = oneLine(`${server.config.name} · ${tool.slice(0, LONGEST_TOOL)}`);
    console.info(`[MCP lokal] ${what}: ${outcome} (${Date.now() - start} ms)`);
    return result;
  };
  const failed = (code: CallFailure, outcome: string = code) => done(outcome, errorResult(id, code));
  const inTime = <T>(work: Promise<T>) =>
    within(Math.min(CONNECT_TIMEOUT_MS, Math.max(SHORTEST_MS, left())), work);
  const connect = () => inTime(server.connect());
  const find = ({ tools }: LocalClient) => tools.find(({ name }) => name === tool);
  /** If the tool is unknown, reads the server's list again: the tool may have been added since. */
  const connectWithTool = async (): Promise<LocalClient> => {
    const client = await connect();
    if (find(client)) return client;
    try {
      await inTime(server.readTools(client));
      return client;
    } catch (error) {
      if (!lostConnection(error)) throw error;
      server.giveUp(client);
      return connect();
    }
  };
  const call = async (client: LocalClient) =>
    okResult(id, await client.call(tool, values, Math.max(SHORTEST_MS, left())));

  let client: LocalClient;
  try {
    client = await connectWithTool();
  } catch (error) {
    return failed(classifyFailure(error) === 'timeout' ? 'timeout' : 'not_running', 'nicht erreichbar');
  }
  const known = find(client);
  if (!known) return failed('unknown_tool');
  if (left() <= 0) return failed('timeout');

  try {
    return done('ok', await call(client));
  } catch (error) {
    if (!lostConnection(error)) return failed(classifyFailure(error));
    server.giveUp(client);
    // A call that may already have run must not run twice.
    const mayRepeat = hasCertainlyNotRun(error) || isRepeatable(known);
    if (!mayRepeat || left() <= SHORTEST_MS) {
      server.connectSoon();
      return failed('not_running');
    }
  }
  try {
    return done('ok nach neuem Verbinden', await call(await connect()));
  } catch (error) {
    return failed(classifyFailure(error));
  }
}
