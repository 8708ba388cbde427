/*
 * Connects the page ids of the stack to the components that draw them. PageFrame looks up the
 * visible page here and passes the agent to what it finds. The map may be partial: an id that has
 * a title but no entry gets an empty pane under that title. The overview is imported directly, so
 * it can be drawn without waiting for a chunk, while each other entry imports its module on demand
 * and picks one named export from it.
 */
import type { ComponentType } from 'react';
import type { Agent } from '@/lib/records/agents';
import { lazyView } from '@/ui/lazy-view';
import { OverviewPage } from '../overview/overview-page';
import type { AgentPageId } from './page-stack';

/**
 * The agent is the only prop that PageFrame passes. A page that needs more, such as the chosen
 * item or the save functions, has to read it from the column's context with `useCol`.
 */
type Page = ComponentType<{ agent: Agent }>;

/** The components of the pages. All but the overview are loaded when they are first shown. */
export const AGENT_PAGE_VIEWS: Partial<Record<AgentPageId, Page>> = {
  overview: OverviewPage,
  job: lazyView(async () => (await import('../job/job-page')).AgentJobPage),
  ai: lazyView(async () => (await import('../ai/ai-page')).AgentAiPage),
  modules: lazyView(async () => (await import('../modules/modules-page')).AgentModulesPage),
  'modules-add': lazyView(async () => (await import('../modules/add-module-page')).AgentAddModulePage),
  module: lazyView(async () => (await import('../modules/module-page')).AgentModulePage),
  'module-tools': lazyView(async () => (await import('../modules/module-tools-page')).AgentModuleToolsPage),
  activity: lazyView(async () => (await import('../history/history-page')).AgentHistoryPage),
  look: lazyView(async () => (await import('../look/look-page')).AgentLookPage),
  voice: lazyView(async () => (await import('../voice/voice-page')).AgentVoicePage),
  memory: lazyView(async () => (await import('../memories/memory-page')).AgentMemoryPage),
  access: lazyView(async () => (await import('../access/access-page')).AgentAccessPage),
  schedules: lazyView(async () => (await import('../schedules/schedules-page')).AgentSchedulesPage),
  schedule: lazyView(async () => (await import('../schedules/schedule-page')).AgentSchedulePage),
  mail: lazyView(async () => (await import('../mail/mail-page')).AgentMailPage),
  'mail-setup': lazyView(async () => (await import('../mail/mailbox-page')).AgentMailboxPage),
  keys: lazyView(async () => (await import('../keys/keys-page')).AgentKeysPage),
};

/** The wizard that creates an agent. It is shown in the same column. */
export const NewAgentView = lazyView(async () => (await import('../wizard/new-agent-wizard')).NewAgentWizard);
