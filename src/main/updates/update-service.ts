/** The part of the update library that the updater uses. It finds, downloads and installs updates. */
export interface UpdateService {
  /** Looks for a newer version and downloads it. Results are reported as events. */
  check(): Promise<void>;
  quitAndInstall(): void;
}

export type UpdateEvent =
  | { type: 'checking' }
  /** This installation can't update itself, so no check was made. */
  | { type: 'unable' }
  | { type: 'none'; version: string }
  | { type: 'available'; version: string }
  | { type: 'progress'; percent: number; transferred: number; total: number }
  | { type: 'downloaded'; version: string }
  | { type: 'failed'; message: string };

export interface UpdateFeed {
  /** Address of a feed to use instead of the packaged one; empty for none. */
  url: string;
  packaged: boolean;
}
