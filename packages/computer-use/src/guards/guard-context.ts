export interface GuardContext {
  /** Another home folder, for tests. Windows' folders then have their default paths, not those of the environment. */
  home?: string;
  /** Which system's rules apply: those of Windows or, for any other platform, those of macOS. */
  platform?: NodeJS.Platform;
  /** Further blocked folders: those with the application's own data. */
  extraBlocked?: string[];
  /** Real paths by path, so that each is looked up only once while a command is checked. */
  realPaths?: Map<string, string>;
}

export type Environment = Record<string, string | undefined>;

export const environmentOf = (context: GuardContext): Environment =>
  context.home === undefined ? process.env : {};
