import { setTimeout as wait } from 'node:timers/promises';
import { overlayActivity, overlayCommand } from '../../overlay';
import type { ToolRequest } from '../../requests';
import { screenUiCommand } from '../../screen-ui';

export { wait };

interface DemoAgent {
  id: string;
  name: string;
}

/** Agents of the stand-in service, so that they look the same as in the sidebar. */
export const AGENTS = {
  research: { id: 'a_mats', name: 'Mats' },
  writing: { id: 'a_ida', name: 'Ida' },
  task: { id: 'a_otto', name: 'Otto' },
} satisfies Record<string, DemoAgent>;

export const log = (...parts: unknown[]): void => console.log('[ScreenUiDemo]', ...parts);

let latest = 0;

/** Returns a request as the service would send it. */
export const requestOf = (agent: DemoAgent, args: object): ToolRequest => ({
  tool_use_id: `demo-${++latest}`,
  tool: 'os_screen_ui',
  args,
  run_id: `demo-run-${agent.id}`,
  agent: { ...agent, os_access: 'view' },
  source: 'demo',
});

/** Sends a command without an entry in the log, because scenes change things many times a second. */
export async function ui(
  agent: DemoAgent,
  args: { op?: string; kind?: string; id?: string } & Record<string, unknown>,
): Promise<void> {
  const request = requestOf(agent, args);
  if (!args.op) overlayActivity(request, 'run', false);
  const outcome = await screenUiCommand(request);
  if (args.kind === 'progress')
    overlayCommand({ ...request, tool: 'os_overlay', args: { state: 'expanded' } });
  if ('error' in outcome) log(`${agent.name} ${args.id ?? args.kind ?? args.op}:`, outcome.error);
}
