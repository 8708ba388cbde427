import type { TextKey } from '@/lib/texts/translate';

/** The pages of an agent. `parent` is the page to which the back button leads, if it isn't the overview. */
const AGENT_PAGES = {
  overview: { title: 'ac.title' },
  job: { title: 'ac.page.job' },
  ai: { title: 'ac.page.ai' },
  modules: { title: 'ac.page.modules' },
  'modules-add': { title: 'ac.page.modulesAdd', parent: 'modules' },
  module: { title: 'ac.page.module', parent: 'modules' },
  'module-tools': { title: 'ac.page.moduleTools', parent: 'module' },
  access: { title: 'ac.page.access' },
  schedules: { title: 'ac.page.schedules' },
  schedule: { title: 'ac.page.schedule', parent: 'schedules' },
  mail: { title: 'ac.page.mail' },
  'mail-setup': { title: 'ac.page.mailSetup', parent: 'mail' },
  keys: { title: 'ac.page.keys' },
  look: { title: 'ac.page.look' },
  voice: { title: 'ac.page.voice' },
  memory: { title: 'ac.page.memory' },
  activity: { title: 'ac.page.activity' },
} as const satisfies Record<string, { title: TextKey; parent?: string }>;

export type AgentPageId = keyof typeof AGENT_PAGES;

/** Returns undefined for an unknown page: links and cards may come from another version of the application. */
const pageOf = (id: string): { title: TextKey; parent?: AgentPageId } | undefined =>
  Object.hasOwn(AGENT_PAGES, id) ? AGENT_PAGES[id as AgentPageId] : undefined;

export const agentPageTitle = (id: string): TextKey | undefined => pageOf(id)?.title;
export const agentPageParent = (id: string): AgentPageId | undefined => pageOf(id)?.parent;

/** Returns the pages from the overview to the given one, for a page that is opened directly. */
export function agentPageStack(id: string): string[] {
  if (id === 'overview') return [id];
  return [...agentPageStack(agentPageParent(id) ?? 'overview'), id];
}
