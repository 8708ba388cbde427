import { registerNames } from 'bolm-ui/names';
import type { ApiClient } from '@/lib/api/api-client';
import type { ModuleRecord } from '@/lib/api/modules';
import { currentLang } from '@/lib/texts/translate';
import type { ModuleLook } from './records';
import { getApi, getState, setState } from './state';

/**
 * Three lists name modules. The service's registry only fills gaps; what the person's own modules are called
 * replaces a name but keeps a known look; an MCP server (see there) replaces both.
 */
export function registerModuleNames(
  modules: Pick<ModuleRecord, 'module_name' | 'display_name' | 'icon' | 'category'>[],
): void {
  registerNames(modules.map(({ module_name: key, display_name: name }) => ({ key, name })));
  const names = { ...getState().moduleNames };
  const icons = { ...getState().moduleIcons };
  for (const { module_name: id, display_name, icon = null, category = null } of modules) {
    if (display_name) names[id] = display_name;
    icons[id] ??= { icon, category };
  }
  setState({ moduleNames: names, moduleIcons: icons });
}

/** The account whose registry is loaded: signing in empties the store, and with it the names. */
let registryOf: ApiClient | undefined;

export async function loadModuleRegistry(): Promise<void> {
  const api = getApi();
  if (!api || registryOf === api) return;
  registryOf = api;
  try {
    const entries = await api.listModules();
    if (registryOf !== api || !Array.isArray(entries)) return;
    const names = { ...getState().moduleNames };
    const icons = { ...getState().moduleIcons };
    const added = entries.filter((entry) => entry.id && !names[entry.id]);
    registerNames(
      added.map(({ id, name, translations }) => ({
        key: id,
        name: translations?.[currentLang()]?.display_name ?? name,
      })),
    );
    for (const { id, name } of added) names[id] = name;
    for (const { id, ...entry } of entries) if (id) icons[id] = lookOf(entry, icons[id]);
    setState({ moduleNames: names, moduleIcons: icons });
  } catch {
    // The next workspace load tries again.
    if (registryOf === api) registryOf = undefined;
  }
}

const lookOf = (entry: ModuleLook, known: ModuleLook | undefined): ModuleLook => ({
  icon: entry.icon ?? known?.icon ?? null,
  color: entry.color ?? known?.color ?? null,
  category: entry.category ?? known?.category ?? null,
});
