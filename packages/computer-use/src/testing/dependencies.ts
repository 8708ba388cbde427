import { configureBolmOs, type Dependencies } from '../setup';

/** Sets up the application around this package for a test. Settings are kept in memory. */
export function provideDependencies(
  parts: Partial<Dependencies> = {},
  files: Record<string, Record<string, unknown>> = {},
): void {
  configureBolmOs({
    settingsFile: (name, keys) => ({
      get: (key) => keys[key]?.parse(files[name]?.[key]) as never,
      set(key, value) {
        const change = value as (now: unknown) => unknown;
        const next = typeof value === 'function' ? change(keys[key]?.parse(files[name]?.[key])) : value;
        files[name] = { ...files[name], [key]: next };
      },
    }),
    isEnglish: () => false,
    ...parts,
    host: { getPerson: () => 'u-1', whenPersonKnown: async () => {}, ...parts.host },
  } as Dependencies);
}
