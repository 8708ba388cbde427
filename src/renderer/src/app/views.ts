import type { ComponentType } from 'react';
import { setupBodyCard } from '@/agents/setup/setup-body-card';
import { registerBodyCard } from '@/conversation/body-cards';
import { registerSettingsPage } from '@/settings/sections';
import type { BuiltView, MainViewId } from '@/store/main-views';
import { registerAreaPanel } from '@/ui/area/area-panel';
import { lazyView } from '@/ui/lazy-view';

/** The code of the main views. Large ones come by `lazyView`, when they are first shown. */
export const mainViews: Partial<Record<MainViewId, ComponentType>> = {
  threads: lazyView(async () => (await import('@/areas/threads/threads-page')).ThreadsPage),
  files: lazyView(async () => (await import('@/areas/files/files-page')).FilesPage),
  modules: lazyView(async () => (await import('@/integrations/modules-area')).ModulesArea),
} satisfies Record<BuiltView, ComponentType>;

registerAreaPanel(
  'modules',
  lazyView(async () => (await import('@/integrations/modules-panel')).ModulesPanel),
);

registerSettingsPage(
  'modules',
  lazyView(async () => (await import('@/integrations/org-modules-section')).OrgModulesSection),
);

/** The column in which an agent is looked at, edited and created. */
export const AgentColumn = lazyView(
  async () => (await import('@/agents/column/agent-column-host')).AgentColumnHost,
);

registerAreaPanel(
  'files',
  lazyView(async () => (await import('@/areas/files/file-preview-panel')).FilePreviewPanel),
);

registerSettingsPage(
  'security',
  lazyView(async () => (await import('@/account/security/security-page')).SecuritySettingsPage),
);

registerSettingsPage(
  'legal',
  lazyView(async () => (await import('@/account/legal-page')).LegalSettingsSection),
);

registerSettingsPage(
  'setup',
  lazyView(async () => (await import('./setup-page')).SetupPage),
);

registerBodyCard(setupBodyCard);
