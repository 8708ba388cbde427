/*
 * Connects places in the app with the components that fill them. The main views and the agent
 * column are exported, while the side panels, settings pages and a body card are registered as a
 * side effect of importing this module, so they are missing from their registries until it has
 * run. The components go through `lazyView` with a dynamic import, so listing one here doesn't
 * load its code.
 */
import type { ComponentType } from 'react';
import { setupBodyCard } from '@/agents/setup/setup-body-card';
import { registerBodyCard } from '@/conversation/body/body-cards';
import { registerSettingsPage } from '@/settings/sections';
import type { MainViewId } from '@/store/main-views';
import { registerAreaPanel } from '@/ui/area/area-panel';
import { lazyView } from '@/ui/lazy-view';

/** The components of the main views. `lazyView` loads their code when they are first shown. */
export const mainViews: Record<MainViewId, ComponentType> = {
  threads: lazyView(async () => (await import('@/areas/threads/threads-page')).ThreadsPage),
  board: lazyView(async () => (await import('./board-page')).BoardPage),
  files: lazyView(async () => (await import('@/areas/files/files-page')).FilesPage),
  memory: lazyView(async () => (await import('@/areas/memory/memory-view')).MemoryView),
  modules: lazyView(async () => (await import('@/integrations/modules-area')).ModulesArea),
};

/** The column for viewing, editing and creating agents. */
export const AgentColumn = lazyView(
  async () => (await import('@/agents/column/agent-column-host')).AgentColumnHost,
);

/** The side panels for a single item of a main view. */
const areaPanels: Record<string, ComponentType<{ id: string }>> = {
  board: lazyView(async () => (await import('@/areas/board/card-panel')).BoardCardPanel),
  files: lazyView(async () => (await import('@/areas/files/file-preview-panel')).FilePreviewPanel),
  memory: lazyView(async () => (await import('@/areas/memory/memory-entry-panel')).MemoryEntryPanel),
  modules: lazyView(async () => (await import('@/integrations/modules-panel')).ModulesPanel),
};
// `mainViews` must have an entry for each `MainViewId`, but these keys are plain strings, so the
// compiler reports neither a missing nor a misspelt area. `threads` has no panel here.
for (const [area, Panel] of Object.entries(areaPanels)) registerAreaPanel(area, Panel);

/** The settings pages whose code is outside the `settings` folder. */
const settingsPages: Record<string, ComponentType> = {
  security: lazyView(async () => (await import('@/account/security/security-page')).SecuritySettingsPage),
  legal: lazyView(async () => (await import('@/account/legal-page')).LegalSettingsSection),
  memory: lazyView(async () => (await import('@/areas/memory/settings/memory-page')).MemoryPage),
  modules: lazyView(async () => (await import('@/integrations/org-modules-section')).OrgModulesSection),
  mac: lazyView(async () => (await import('@/device/device-page')).DevicePage),
  setup: lazyView(async () => (await import('./setup-page')).SetupPage),
};
// `memory` and `modules` are also keys of `areaPanels`, but those components take the `id` of an
// item, whereas these pages take no props.
for (const [id, Page] of Object.entries(settingsPages)) registerSettingsPage(id, Page);

// Imported statically, so its module loads together with this one.
registerBodyCard(setupBodyCard);
