/*
 * Builds the menu for making, copying and revoking share links. The upper part offers the
 * lifetimes for a new link; the lower part appears only while there are valid links. The component
 * makes no requests itself but hands the chosen lifetime or link to its callbacks.
 */
import { Menu, MenuItem, MenuLabel, MenuSeparator } from 'bolm-ui/menu';
import type { ShareLifetime } from '@/lib/api/previews';
import type { PreviewShare } from '@/lib/records/previews';
import { translate } from '@/lib/texts/translate';
import { useStillValid } from '@/runs/clock';
import { PreviewActionButton } from './preview-parts';
import { formatPreviewTime } from './preview-rules';

/**
 * The order here is the order in the menu, and each value needs a text under `preview.dur.`, such
 * as `preview.dur.24h`.
 */
const LIFETIMES: readonly ShareLifetime[] = ['1h', '24h', '7d'];

interface ShareMenuProps {
  shares: readonly PreviewShare[];
  disabled: boolean;
  onShare: (lifetime: ShareLifetime) => void;
  onCopy: (share: PreviewShare) => void;
  onRevoke: (share: PreviewShare) => void;
}

/** Offers links that people without an account can open. */
export function ShareMenu({ disabled, onShare, onCopy, onRevoke, ...props }: ShareMenuProps) {
  // Both lists and the check for an empty list use this result instead of the prop, so a link that
  // drops out loses its copy and revoke entries together.
  const shares = useStillValid(props.shares);
  return (
    <Menu
      align="end"
      trigger={<PreviewActionButton icon="more" label={translate('preview.more')} disabled={disabled} />}
    >
      <MenuLabel>{translate('preview.shareFor')}</MenuLabel>
      {LIFETIMES.map((lifetime) => (
        <MenuItem key={lifetime} icon="clock" onSelect={() => onShare(lifetime)}>
          {translate(`preview.dur.${lifetime}`)}
        </MenuItem>
      ))}
      {shares.length > 0 && (
        <>
          <MenuSeparator />
          <MenuLabel>{translate('preview.sharesTitle')}</MenuLabel>
          {shares.map((share) => (
            <MenuItem key={share.id} icon="copy" onSelect={() => onCopy(share)}>
              {translate('preview.validUntil', { when: formatPreviewTime(share.expires_at) })}
            </MenuItem>
          ))}
          {shares.map((share) => (
            <MenuItem key={share.id} icon="trash" tone="danger" onSelect={() => onRevoke(share)}>
              {translate('pva.revokeUntil', { when: formatPreviewTime(share.expires_at) })}
            </MenuItem>
          ))}
        </>
      )}
    </Menu>
  );
}
