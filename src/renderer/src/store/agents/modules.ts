import { registerNames } from 'bolm-ui/names';
import type { ApiClient } from '@/lib/api/api-client';
import type { ModuleLook, ModuleRecord } from '@/lib/records/modules';
import { getApi, getState, setState } from '../state';

/**
 * Registers the names and icons of the person's own modules. Their names replace those in the service's registry, but
 * the registry's icons replace theirs. The order in which both are loaded doesn't matter.
 */
export function registerModuleNames(
  modules: Pick<ModuleRecord, 'module_name' | 'display_name' | 'icon' | 'category'>[],
): void {
  registerNames(modules.map((module) => module.display_name));
  const names = { ...getState().moduleNames };
  const icons = { ...getState().moduleIcons };
  for (const { module_name: id, display_name, icon, category } of modules) {
    if (display_name) names[id] = display_name;
    icons[id] = lookOf(icons[id], { icon, category });
  }
  setState({ moduleNames: names, moduleIcons: icons });
}

/** The API client of the session that loaded the registry. Every sign-in resets the store, including these names. */
let registryOf: ApiClient | undefined;

export async function loadModuleRegistry(): Promise<void> {
  const api = getApi();
  if (!api || registryOf === api) return;
  registryOf = api;
  try {
    const entries = await api.listModules();
    if (registryOf !== api || !Array.isArray(entries)) return;
    registerNames(
      entries.flatMap(({ name, translations }) => [
        name,
        ...Object.values(translations ?? {}).map((words) => words?.display_name),
      ]),
    );
    const names = { ...getState().moduleNames };
    const icons = { ...getState().moduleIcons };
    for (const { id, name, ...look } of entries) {
      if (!id) continue;
      names[id] ||= name;
      icons[id] = lookOf(look, icons[id]);
    }
    setState({ moduleNames: names, moduleIcons: icons });
  } catch {
    // The next workspace load tries again.
    if (registryOf === api) registryOf = undefined;
  }
}

const lookOf = (preferred: ModuleLook | undefined, other: ModuleLook | undefined): ModuleLook => ({
  icon: preferred?.icon ?? other?.icon ?? null,
  color: preferred?.color ?? other?.color ?? null,
  category: preferred?.category ?? other?.category ?? null,
});
