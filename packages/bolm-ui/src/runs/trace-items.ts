import { textOf } from '../fields';
import type { ToolItem, TraceItem, TraceStep } from './trace';

export const timeOf = (at: unknown): number | null => {
  const time = typeof at === 'string' && at ? Date.parse(at) : Number.NaN;
  return Number.isNaN(time) ? null : time;
};

/** Returns the tool's module. Usually the tool's name begins with it: `calendar.list_events`, `mcp:7.search`. */
function moduleOf(step: TraceStep): string | null {
  const named = textOf(step.module) || textOf(step.module_name);
  if (named) return named;
  const tool = textOf(step.tool);
  if (tool.startsWith('os_')) return 'os';
  const at = tool.indexOf('.');
  return at > 0 ? tool.slice(0, at) : null;
}

function toolItem(step: TraceStep, id: string, startedAt: number): ToolItem {
  const tool = textOf(step.tool);
  const title = textOf(step.title) || tool.replace(/[_.]+/g, ' ');
  return { type: 'tool', id, tool, title, module: moduleOf(step), result: '', startedAt };
}

/** Turns steps into items. A tool call and its result become one item, and a thought lasts until the next step. */
export function traceItems(steps: readonly TraceStep[]): TraceItem[] {
  const items: TraceItem[] = [];
  let written: Extract<TraceItem, { type: 'thought' }> | undefined;
  const calls = new Map<string, ToolItem>();
  /** Finds the call for a result that doesn't name its call. */
  const openCall = ({ tool }: TraceStep) =>
    [...calls.values()].find((call) => call.endedAt === undefined && (!tool || call.tool === tool));
  for (const step of steps) {
    const at = timeOf(step.at) ?? 0;
    const id = `${step.run_id}:${step.seq}`;
    const before = items.at(-1);
    // An answer arrives a few words at a time. All of them become one thought.
    if (step.kind === 'text' && before?.type === 'thought' && before === written) {
      written.text += textOf(step.text);
      continue;
    }
    if (before?.type === 'thought') before.endedAt ??= at;
    const text = textOf(step.text);
    if (step.kind === 'thought' || step.kind === 'thinking') {
      if (text.trim()) items.push({ type: 'thought', id, text, startedAt: at });
    } else if (step.kind === 'text') {
      written = { type: 'thought', id, text, startedAt: at };
      items.push(written);
    } else if (step.kind === 'tool_call' || step.kind === 'tool_start') {
      const call = toolItem(step, id, at);
      call.title ||= text;
      calls.set(textOf(step.call_id) || id, call);
      items.push(call);
    } else if (step.kind?.startsWith('tool_')) {
      const call = step.call_id ? calls.get(textOf(step.call_id)) : openCall(step);
      // The call may have been missed during a disconnect.
      const known = call ?? toolItem(step, id, at);
      if (!call) items.push(known);
      const ok = step.ok !== false && !/error|fail/.test(step.kind);
      Object.assign(known, { endedAt: at, ok, result: text || textOf(step.error) });
    } else if (text) {
      const type = step.kind === 'interject' ? 'interject' : 'status';
      items.push({ type, id, at, text, messageId: textOf(step.message_id) || null });
    }
  }
  return items;
}

/** Reads the steps stored in a message. They lack the ids that live steps have; `context` adds them. */
export function normalizeSteps(
  value: unknown,
  context: Pick<TraceStep, 'run_id' | 'agent_id' | 'channel_id' | 'thread_root_id'>,
): TraceStep[] {
  if (!Array.isArray(value)) return [];
  return value.flatMap((step: unknown, index): TraceStep[] => {
    if (typeof step !== 'object' || step === null) return [];
    const { seq, at, ...rest } = step as Record<string, unknown>;
    return [
      {
        ...context,
        ...rest,
        run_id: context.run_id,
        seq: typeof seq === 'number' ? seq : index + 1,
        at: textOf(at),
      },
    ];
  });
}
