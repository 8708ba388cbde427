export interface GuardContext {
  /** With a home of one's own, Windows' folders lie where they do by default. */
  home?: string;
  /** Whose rules hold: Windows' or, for all others, those of macOS. */
  platform?: NodeJS.Platform;
  /** The application's own data. */
  extraBlocked?: string[];
  /** Where paths really lead, looked up once for all that is judged together. */
  realPaths?: Map<string, string>;
}

export type Environment = Record<string, string | undefined>;

export const environmentOf = (context: GuardContext): Environment =>
  context.home === undefined ? process.env : {};
