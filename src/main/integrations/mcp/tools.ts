import type { LocalTestResult } from '@shared/bolm-bridge';

export type McpTool = Extract<LocalTestResult, { ok: true }>['tools'][number];

const MAX_TOOLS = 200;
const LONGEST = { name: 128, title: 200, description: 4000 };
const HINTS = ['readOnlyHint', 'destructiveHint', 'idempotentHint', 'openWorldHint'];

type Fields = Record<string, unknown>;
const fieldsOf = (value: unknown): Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Fields) : {};
const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

function annotationsOf(value: unknown): Fields | undefined {
  const given = fieldsOf(value);
  const kept = [
    ...(typeof given.title === 'string' ? ['title'] : []),
    ...HINTS.filter((hint) => typeof given[hint] === 'boolean'),
  ];
  return kept.length ? Object.fromEntries(kept.map((key) => [key, given[key]])) : undefined;
}

/** Converts a server's list of tools to the form that the service accepts. */
export function cleanTools(list: readonly unknown[]): McpTool[] {
  const tools = new Map<string, McpTool>();
  for (const raw of list.map(fieldsOf)) {
    const name = textOf(raw.name);
    if (!name || name.length > LONGEST.name || tools.has(name)) continue;
    const title = textOf(raw.title).slice(0, LONGEST.title);
    const description = textOf(raw.description).slice(0, LONGEST.description);
    const annotations = annotationsOf(raw.annotations);
    const isSchema = fieldsOf(raw.inputSchema) === raw.inputSchema;
    tools.set(name, {
      name,
      inputSchema: isSchema ? fieldsOf(raw.inputSchema) : { type: 'object' },
      ...(title && { title }),
      ...(description && { description }),
      ...(annotations && { annotations }),
    });
    if (tools.size === MAX_TOOLS) break;
  }
  return [...tools.values()];
}

/** Returns whether a second run of a tool does no harm. */
export const isRepeatable = ({ annotations }: McpTool): boolean =>
  annotations?.readOnlyHint === true || annotations?.idempotentHint === true;
