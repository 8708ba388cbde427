/*
 * Prepares module records for the modules view without changing the list passed in. moduleSections
 * hides some retired modules, sorts the rest and splits them by status; since filtering keeps the
 * order, each section stays sorted. The discover section can then go through categoryGroups, which
 * decides whether headings are worthwhile. The limits for the folded lists are kept here too, but
 * it is the list component that applies them.
 */
import type { ModuleRecord } from '@/lib/records/modules';
import { categoryLabel, moduleMatches } from '@/ui/module-status';

/**
 * The position is the rank, so failing modules come first. A status missing here would get rank
 * -1, sort before 'error' and belong to no section.
 */
const STATUS_ORDER = ['error', 'connected', 'not_connected', 'not_activated'];
export const CONNECTED_TILES_SHOWN = 12;
export const DISCOVER_ROWS_SHOWN = 8;
const CATEGORY_GROUPING_MIN = 10;

const rank = ({ status }: ModuleRecord) => STATUS_ORDER.indexOf(status);
const byName = (a: ModuleRecord, b: ModuleRecord) => a.display_name.localeCompare(b.display_name);

interface CategoryGroup {
  category: string;
  modules: ModuleRecord[];
}

/** Divides modules into the sections of the modules view. `found…` contains those that match the search. */
export function moduleSections(list: readonly ModuleRecord[], search: string) {
  // Retired modules stay only while connected, so that they can still be found and disconnected.
  // The filter makes a new array, so sorting in place leaves the caller's list alone.
  const visible = list
    .filter((module) => !module.retired || module.connected)
    .sort((a, b) => rank(a) - rank(b) || byName(a, b));
  const withStatus = (...statuses: string[]) => visible.filter(({ status }) => statuses.includes(status));
  const connected = withStatus('connected', 'error');
  const discover = withStatus('not_connected');
  const notAllowed = withStatus('not_activated');
  const query = search.trim();
  const found = (modules: ModuleRecord[]) =>
    query ? modules.filter((module) => moduleMatches(module, query)) : modules;
  // Modules that aren't allowed count as found only during a search; otherwise callers have
  // `notAllowed` for them. `broken` leaves out retired modules, even if they fail.
  return {
    query,
    visible,
    connected,
    notAllowed,
    broken: connected.filter(({ status, retired }) => status === 'error' && !retired),
    foundConnected: found(connected),
    foundDiscover: found(discover),
    foundNotAllowed: query ? found(notAllowed) : [],
  };
}

/** Groups modules by category. Returns null if they are few or all of one category, since a plain list is clearer. */
export function categoryGroups(modules: readonly ModuleRecord[]): CategoryGroup[] | null {
  const groups = new Map<string, ModuleRecord[]>();
  for (const module of modules) {
    // Null and an empty category both join the 'other' group.
    const category = module.category || 'other';
    groups.set(category, [...(groups.get(category) ?? []), module]);
  }
  // Nine modules in three categories give null, and so do ten in one category. Ten in two
  // categories are grouped.
  if (groups.size < 2 || modules.length < CATEGORY_GROUPING_MIN) return null;
  // The first comparison gives 1 or -1 when exactly one side is 'other', which puts that group
  // last. Between the rest it gives 0, and the translated labels decide.
  return [...groups]
    .map(([category, members]) => ({ category, modules: members.sort(byName) }))
    .sort(
      (a, b) =>
        Number(a.category === 'other') - Number(b.category === 'other') ||
        categoryLabel(a.category).localeCompare(categoryLabel(b.category)),
    );
}
