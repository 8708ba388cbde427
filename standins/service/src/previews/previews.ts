/*
 * Keeps the previews in a map by id and tells connected clients about them. `change` and `remove`
 * update the map or row first and then send an event to those working in the row's context.
 * `restart` goes through `change` and so sends an event too, whereas `share` only alters the row.
 */
import type { Preview, PreviewShare } from '@/lib/records/previews';
import { type PreviewRow, previews } from '../demo/previews';
import type { Live } from '../live';
import type { World } from '../world/world';

const HOURS = { '1h': 1, '24h': 24, '7d': 7 * 24 };
export const PREVIEW_DOMAIN = 'preview.zavi-bolm.example';

/** Manages the web pages that agents serve, and the links that share them. */
export class Previews {
  readonly rows = new Map<string, PreviewRow>(previews().map((row) => [row.id, row]));

  constructor(
    private readonly world: World,
    private readonly live: Live,
  ) {}

  view({ org_id: _org, owner_id: _owner, pages: _pages, ...row }: PreviewRow): Preview {
    return row;
  }

  change(row: PreviewRow, change: Partial<Preview>) {
    Object.assign(row, change);
    // The event carries the id and the changed fields, not the whole row.
    this.live.toHome(row, 'preview.updated', { id: row.id, ...change });
    return this.view(row);
  }

  remove(row: PreviewRow) {
    this.rows.delete(row.id);
    this.live.toHome(row, 'preview.deleted', { id: row.id });
  }

  /**
   * For `7d` the link expires 168 hours from now, and the newest share comes first in the row.
   */
  share(row: PreviewRow, lifetime: keyof typeof HOURS): PreviewShare {
    const share = {
      id: this.world.id('share'),
      url: `https://${row.id}.${PREVIEW_DOMAIN}/s/${this.world.secret()}`,
      expires_at: new Date(Date.now() + HOURS[lifetime] * 3_600_000).toISOString(),
    };
    row.shares = [share, ...row.shares];
    return share;
  }

  /** Restarts a preview. Static pages are live immediately (returns true), servers only after a moment. */
  restart(row: PreviewRow, pace: number): boolean {
    const live = { status: 'live', stop_reason: null, status_detail: null } as const;
    if (row.kind === 'static') this.change(row, live);
    else setTimeout(() => this.change(row, live), 3000 * pace).unref();
    return row.kind === 'static';
  }
}
