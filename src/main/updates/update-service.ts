/** What the updater needs of the program that finds, downloads and installs updates. */
export interface UpdateService {
  /** Asks for a newer version and downloads it at once; reports through the events, `unable` included. */
  check(): Promise<void>;
  quitAndInstall(): void;
}

export type UpdateEvent =
  | { type: 'checking' }
  /** This installation can't update itself, so nobody was asked. */
  | { type: 'unable' }
  | { type: 'none'; version: string }
  | { type: 'available'; version: string }
  | { type: 'progress'; percent: number; transferred: number; total: number }
  | { type: 'downloaded'; version: string }
  | { type: 'failed'; message: string };

export interface UpdateFeed {
  /** A generic feed to use instead of the packaged one. */
  url: string;
  packaged: boolean;
}
