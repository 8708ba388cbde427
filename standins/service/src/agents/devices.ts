import { z } from 'zod';
import type { Live, LiveConnection } from '../live';
import type { AgentRow } from '../world/types';
import type { World } from '../world/world';

export const deviceInfo = z.looseObject({ device_id: z.string(), name: z.string(), platform: z.string() });

export const toolResult = z.object({
  agent_id: z.string(),
  tool_use_id: z.string(),
  tool: z.string(),
  session_id: z.string().nullable(),
  result: z.unknown().optional(),
  error: z.string().optional(),
});
type ToolResult = z.output<typeof toolResult>;

interface ToolCall {
  agent: AgentRow;
  /** The owner of the computer. */
  userId: string;
  tool: string;
  args?: unknown;
  runId?: string;
  /** The number of seconds in which the computer has to respond. */
  seconds?: number;
  /** Whether to send the call through the live socket. The list of pending calls contains it in any case. */
  push?: boolean;
}

interface Pending {
  userId: string;
  request: { tool_use_id: string; [field: string]: unknown };
  answer(result: ToolResult): void;
}

/** The computers that agents may use, and the agents' tool calls to them. */
export class Devices {
  private readonly rows = new Map<string, { userId: string; info: z.output<typeof deviceInfo> }>();
  private readonly pending = new Map<string, Pending>();
  /** All results that computers have sent, including those that no agent was waiting for. */
  readonly results: ToolResult[] = [];
  readonly acknowledged: string[] = [];

  constructor(
    private readonly world: World,
    private readonly live: Live,
  ) {
    live.onLink('device', (connection, type, data) => this.hear(connection, type, data));
  }

  private hear(connection: LiveConnection, type: string, data: unknown) {
    if (type === 'device.tool_ack')
      this.acknowledged.push(z.object({ tool_use_id: z.string() }).parse(data).tool_use_id);
    if (type === 'device.bye') this.rows.delete(connection.device ?? '');
    if (type !== 'device.hello' && type !== 'device.heartbeat') return;
    const info = deviceInfo.parse(data);
    connection.device = info.device_id;
    this.register(connection.userId, info);
    if (type === 'device.hello') this.push(connection.userId, 'device.registered', {});
  }

  register(userId: string, info: z.output<typeof deviceInfo>) {
    this.rows.set(info.device_id, { userId, info });
  }

  unregister(userId: string, id: string) {
    if (this.rows.get(id)?.userId === userId) this.rows.delete(id);
  }

  of(userId: string) {
    return [...this.rows.values()]
      .filter((row) => row.userId === userId)
      .map(({ info }) => ({
        device_id: info.device_id,
        name: info.name,
        platform: info.platform,
        online: true,
      }));
  }

  push(userId: string, type: string, data: unknown) {
    this.live.toUser(userId, type, data, (one) => one.device !== null);
  }

  /** Calls a tool on the person's computer, as an agent would. */
  call({ agent, userId, tool, args, runId, seconds = 120, push = true }: ToolCall): Promise<ToolResult> {
    const end = Math.floor(Date.now() / 1000) + seconds;
    const request = {
      tool_use_id: this.world.id('tool'),
      tool,
      args: args ?? {},
      agent: { id: agent.id, name: agent.name, os_access: agent.os_access },
      run_id: runId ?? null,
      session_id: null,
      expires_at: end,
      deadline: end,
      source: 'bolm',
    };
    return new Promise((answer) => {
      this.pending.set(request.tool_use_id, { userId, request, answer });
      if (push) this.push(userId, 'device.tool_request', request);
    });
  }

  pendingOf = (userId: string) =>
    [...this.pending.values()].filter((one) => one.userId === userId).map(({ request }) => request);

  answer(userId: string, result: ToolResult) {
    this.results.push(result);
    const call = this.pending.get(result.tool_use_id);
    if (call?.userId !== userId) return;
    this.pending.delete(result.tool_use_id);
    call.answer(result);
  }
}
