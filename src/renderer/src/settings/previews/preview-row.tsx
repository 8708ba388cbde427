/*
 * Renders one preview as a card with its title, status, last use, active share links and a menu of
 * actions. Clicking the card opens the side panel, while the menu hands its other actions to the
 * `PreviewRequests` object that the page shares among all rows. The row keeps no state of its own:
 * a finished request changes the page's list, and the row is rendered again from the new record.
 */
import { Icon } from 'bolm-ui/icon';
import { ListRow } from 'bolm-ui/list-row';
import { MenuItem, MenuLabel, MenuSeparator, MenuSub } from 'bolm-ui/menu';
import { Tooltip } from 'bolm-ui/tooltip';
import type { ShareLifetime } from '@/lib/api/previews';
import type { Preview, PreviewShare } from '@/lib/records/previews';
import { translate } from '@/lib/texts/translate';
import { PreviewFavicon, PreviewStatus } from '@/previews/preview-parts';
import { previewTitle } from '@/previews/preview-rules';
import { useStillValid } from '@/runs/clock';
import { openPreviewPanel } from '@/store/panels';
import { formatRelative } from '@/ui/dates';
import { SettingsRowMenu } from '@/ui/settings-rows';
import type { PreviewRequests } from './use-preview-requests';

/**
 * Each value is sent as the lifetime of a new share and also completes a text key, as in
 * `preview.dur.24h`. A new duration therefore needs a text as well.
 */
const SHARE_DURATIONS: readonly ShareLifetime[] = ['1h', '24h', '7d'];

function ActiveShares({ shares }: { shares: readonly PreviewShare[] }) {
  // Expired shares may still be in the record, so the length of `shares` itself would count too
  // many. With one expired and one valid share, n is 1. The early return has to stay below this
  // hook call.
  const n = useStillValid(shares).length;
  if (n === 0) return null;
  const label = translate('previews.sharesN', { n });
  return (
    <Tooltip label={label}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: keyboard focus opens the tooltip */}
      <span className="pvs-shared" role="img" aria-label={label} tabIndex={0}>
        <Icon name="link" size={14} />
      </span>
    </Tooltip>
  );
}

function RowMenu({ preview, requests }: { preview: Preview; requests: PreviewRequests }) {
  const { kind, status } = preview;
  // `busy` belongs to the whole page, so a request for one preview disables these items in every
  // row. Opening the panel and deleting stay enabled because neither starts a request here:
  // deleting only sets the preview that the confirmation asks about.
  const isBusy = requests.busy !== null;
  // Decides between stopping and restarting. The wording also depends on the kind: a live static
  // preview is archived, and an archived one is restored. A static preview that is stopped but not
  // archived still says restart.
  const isLive = status === 'live';
  return (
    <SettingsRowMenu label={translate('preview.more')}>
      <MenuItem icon="panelRight" onSelect={() => openPreviewPanel(preview.id)}>
        {translate('previews.open')}
      </MenuItem>
      <MenuItem icon="external" disabled={isBusy} onSelect={() => void requests.open(preview)}>
        {translate('preview.openBrowser')}
      </MenuItem>
      <MenuSeparator />
      {isLive ? (
        <MenuItem icon="stop" disabled={isBusy} onSelect={() => void requests.stop(preview)}>
          {translate(kind === 'static' ? 'pva.archive' : 'pva.stop')}
        </MenuItem>
      ) : (
        <MenuItem icon="refresh" disabled={isBusy} onSelect={() => void requests.restart(preview)}>
          {translate(kind === 'static' && status === 'archived' ? 'preview.restore' : 'preview.restart')}
        </MenuItem>
      )}
      <MenuSub icon="share" label={translate('preview.share')}>
        <MenuLabel>{translate('preview.shareFor')}</MenuLabel>
        {SHARE_DURATIONS.map((duration) => (
          <MenuItem
            key={duration}
            icon="clock"
            disabled={isBusy}
            onSelect={() => void requests.share(preview, duration)}
          >
            {translate(`preview.dur.${duration}`)}
          </MenuItem>
        ))}
      </MenuSub>
      <MenuSeparator />
      <MenuItem icon="trash" tone="danger" onSelect={() => requests.setDeleting(preview)}>
        {translate('previews.delete')}
      </MenuItem>
    </SettingsRowMenu>
  );
}

interface PreviewRowProps {
  preview: Preview;
  /** Whether the side panel shows this preview. */
  current: boolean;
  requests: PreviewRequests;
}

export function PreviewRow({ preview, current, requests }: PreviewRowProps) {
  // `shares` may be missing from a record, and the empty default lets `ActiveShares` render
  // nothing.
  const { id, kind, port, status, url, favicon, last_accessed_at: used, shares = [] } = preview;
  const name = previewTitle(preview);
  // Only servers have a port to show. If it is missing, the text gets an empty string in its
  // place.
  const served =
    kind === 'server' ? translate('preview.server', { port: port ?? '' }) : translate('previews.kind.static');
  const seen = used
    ? translate('previews.lastSeen', { when: formatRelative(used) })
    : translate('previews.neverSeen');
  // A static preview uses the favicon component even without an icon address, whereas a server
  // without one gets the code symbol. The status has just two states, so archived previews are
  // passed as `stop` with an extra flag.
  return (
    <ListRow
      variant="item"
      look="card"
      label={translate('pva.openNamed', { name })}
      current={current}
      onClick={() => openPreviewPanel(id)}
      lead={
        <span className="bw-lr-tile">
          {favicon || kind === 'static' ? <PreviewFavicon src={favicon} /> : <Icon name="code" />}
        </span>
      }
      title={
        <span className="pvs-title" title={preview.title}>
          {name}
          <PreviewStatus state={status === 'live' ? 'live' : 'stop'} archived={status === 'archived'} />
        </span>
      }
      sub={<span title={url}>{`${served} · ${seen}`}</span>}
      end={
        <>
          <ActiveShares shares={shares} />
          <RowMenu preview={preview} requests={requests} />
        </>
      }
    />
  );
}
