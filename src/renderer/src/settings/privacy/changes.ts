import type { PrivacyPatch, PrivacySettings } from '@/lib/api/privacy-settings';

/** A change made with one control. Entries for single modules and servers take precedence over the switches for all. */
export interface PrivacyEdit extends PrivacyPatch {
  all_modules?: boolean;
  all_mcp_servers?: boolean;
}

const SWITCHES = ['enabled', 'auto_detect', 'images', 'feedback_share'] as const;

/** Whether each switch of the privacy settings is on, by names such as `modules/mail`. */
type Flags = Map<string, boolean>;
const flagsOf = (
  switches: Pick<PrivacyPatch, (typeof SWITCHES)[number]>,
  categories: Record<string, boolean> = {},
  modules: [string, boolean][] = [],
  servers: [string, boolean][] = [],
): Flags =>
  new Map([
    ...SWITCHES.flatMap((key) => (switches[key] === undefined ? [] : [[key, switches[key]] as const])),
    ...Object.entries(categories).map(([code, on]) => [`categories/${code}`, on] as const),
    ...modules.map(([name, on]) => [`modules/${name}`, on] as const),
    ...servers.map(([id, on]) => [`mcp_servers/${id}`, on] as const),
  ]);

const recordFlags = (settings: PrivacySettings): Flags =>
  flagsOf(
    settings,
    settings.categories,
    settings.modules.map(({ name, enabled }) => [name, enabled]),
    settings.mcp_servers.map(({ id, enabled }) => [id, enabled]),
  );

const patchFlags = (patch: PrivacyPatch): Flags =>
  flagsOf(
    patch,
    patch.categories,
    Object.entries(patch.modules ?? {}),
    Object.entries(patch.mcp_servers ?? {}).map(([id, { enabled }]) => [id, enabled]),
  );

function patchOf(flags: Flags, ack?: number): PrivacyPatch {
  const group = (name: string) => {
    const start = `${name}/`;
    const entries = [...flags].filter(([key]) => key.startsWith(start));
    return entries.map(([key, on]) => [key.slice(start.length), on] as const);
  };
  const patch: PrivacyPatch = {};
  for (const key of SWITCHES) if (flags.has(key)) patch[key] = flags.get(key)!;
  if (patch.feedback_share && ack !== undefined) patch.feedback_share_ack = ack;
  const [categories, modules, servers] = [group('categories'), group('modules'), group('mcp_servers')];
  if (categories.length > 0) patch.categories = Object.fromEntries(categories);
  if (modules.length > 0) patch.modules = Object.fromEntries(modules);
  if (servers.length > 0)
    patch.mcp_servers = Object.fromEntries(servers.map(([id, enabled]) => [id, { enabled }]));
  return patch;
}

/** Returns the wanted values that differ from the saved settings. Leaves out modules and servers missing there. */
export function privacySettingsDiff(settings: PrivacySettings, wanted: PrivacyPatch): PrivacyPatch {
  const now = recordFlags(settings);
  const differing = [...patchFlags(wanted)].filter(([key, on]) => now.has(key) && now.get(key) !== on);
  return patchOf(new Map(differing), wanted.feedback_share_ack);
}

export function mergePrivacyEdits(
  settings: PrivacySettings,
  pending: PrivacyPatch,
  edit: PrivacyEdit,
): PrivacyPatch {
  const { all_modules, all_mcp_servers } = edit;
  const all = flagsOf(
    {},
    {},
    all_modules === undefined ? [] : settings.modules.map(({ name }) => [name, all_modules]),
    all_mcp_servers === undefined ? [] : settings.mcp_servers.map(({ id }) => [id, all_mcp_servers]),
  );
  const merged = new Map([...patchFlags(pending), ...all, ...patchFlags(edit)]);
  const ack = edit.feedback_share_ack ?? pending.feedback_share_ack;
  return privacySettingsDiff(settings, patchOf(merged, ack));
}

/** Returns the settings as they will be once the patch is saved. Older services can't detect details automatically. */
export const applyPrivacyPatch = (settings: PrivacySettings, patch: PrivacyPatch): PrivacySettings => ({
  ...settings,
  enabled: patch.enabled ?? settings.enabled,
  auto_detect: !settings.legacy && (patch.auto_detect ?? settings.auto_detect),
  images: patch.images ?? settings.images,
  feedback_share: patch.feedback_share ?? settings.feedback_share,
  categories: { ...settings.categories, ...patch.categories },
  modules: settings.modules.map((module) => ({
    ...module,
    enabled: patch.modules?.[module.name] ?? module.enabled,
  })),
  mcp_servers: settings.mcp_servers.map((server) => ({
    ...server,
    enabled: patch.mcp_servers?.[server.id]?.enabled ?? server.enabled,
  })),
});

export const privacyChangeCount = (patch: PrivacyPatch): number => patchFlags(patch).size;

/**
 * Returns the edits that remain after `sent` was saved. A switch that was set back during the request now counts as an
 * edit, because the request has stored the opposite value.
 */
export function privacyEditsAfterSave(pending: PrivacyPatch, sent: PrivacyPatch): PrivacyPatch {
  const left = patchFlags(pending);
  for (const [key, on] of patchFlags(sent)) {
    // Sharing is never switched on here, because it needs the person's explicit agreement.
    if (!left.has(key) && (key !== 'feedback_share' || on)) left.set(key, !on);
    else if (left.get(key) === on) left.delete(key);
  }
  return patchOf(left, pending.feedback_share_ack);
}

/** Removes the edits of all settings in `decided`, which the setup wizard has saved. */
export function withoutPrivacyEdits(pending: PrivacyPatch, decided: PrivacyPatch): PrivacyPatch {
  const gone = patchFlags(decided);
  const left = [...patchFlags(pending)].filter(([key]) => !gone.has(key));
  return patchOf(new Map(left), pending.feedback_share_ack);
}
