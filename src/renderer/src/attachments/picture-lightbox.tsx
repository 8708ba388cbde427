/*
 * Shows a message's pictures in the library's lightbox and adds what it can't know: translated
 * labels, a caption and file actions. `PictureLightbox` turns each attachment into a lightbox
 * item, whose caption joins the author and time from `useMessageFacts` with the picture's own
 * dimensions and size. The open index is held by the caller, so every move goes out through
 * `onIndexChange` and comes back as `index`.
 */
import { Lightbox, type LightboxItem } from 'bolm-ui/chat/lightbox';
import { formatBytes } from 'bolm-ui/format';
import { IconButton } from 'bolm-ui/icon-button';
import { Menu, MenuItem } from 'bolm-ui/menu';
import type { Attachment, Message } from '@/lib/records/messages';
import { currentLang, translate } from '@/lib/texts/translate';
import { canRevealAttachment, resolveAssetUrl } from '@/store/sending/attachments';
import { formatDayTime } from '@/ui/dates';
import { useAgentsIndex, useHumansIndex } from '@/ui/people';
import { DownloadIcon } from './download-button';
import { revealAttachmentWithToast } from './file-actions';
import { revealLabel } from './file-rules';

/**
 * A function instead of a constant, so the texts are translated at each call and not once when the
 * module loads.
 */
export const lightboxLabels = () => ({
  close: translate('close'),
  prev: translate('attach.prev'),
  next: translate('attach.next'),
  hint: translate('arf.lbHint'),
  count: translate('arf.lbCount'),
});

/**
 * Both index hooks run before the early return, because React needs the same hooks in the same
 * order on every render, with or without a message.
 */
function useMessageFacts(message: Message | undefined): string[] {
  const agents = useAgentsIndex().byId;
  const humans = useHumansIndex().byId;
  if (!message) return [];
  const { id, name } = message.author;
  // The current name of an agent or a person wins over the name stored in the message. An author
  // found nowhere gives an empty string, which the caption later drops.
  const author = agents.get(id ?? '')?.name ?? humans.get(id ?? '')?.name ?? name ?? '';
  return [author, formatDayTime(message.created_at)];
}

function RevealMenu({ file }: { file: Attachment }) {
  return (
    <Menu align="end" trigger={<IconButton icon="more" label={translate('ar.more')} tipSide="bottom" />}>
      <MenuItem icon="folder" onSelect={() => void revealAttachmentWithToast(file)}>
        {revealLabel()}
      </MenuItem>
    </Menu>
  );
}

interface PictureLightboxProps {
  pictures: readonly Attachment[];
  index: number;
  message: Message | undefined;
  onIndexChange: (index: number | null) => void;
}

export function PictureLightbox({ pictures, index, message, onIndexChange }: PictureLightboxProps) {
  const facts = useMessageFacts(message);
  const itemOf = (picture: Attachment): LightboxItem => {
    const { name, url, display_url, thumbnail_url, preview_url, width, height, size } = picture;
    // Empty parts are filtered out below, so no stray separator appears. Dimensions of 800 and 600
    // give "800 × 600", but a missing or zero side leaves them out. A size of 0 is still shown,
    // since only `undefined` is skipped.
    const meta = [
      ...facts,
      width && height ? `${width} × ${height}` : '',
      size === undefined ? '' : formatBytes(size, currentLang()),
    ];
    // A `preview_url` is used as it is, while the other addresses go through `resolveAssetUrl`.
    // With a preview there is no placeholder.
    return {
      src: preview_url ?? resolveAssetUrl(display_url ?? url),
      placeholder: !preview_url && thumbnail_url ? resolveAssetUrl(thumbnail_url) : null,
      width,
      height,
      name,
      meta: meta.filter(Boolean).join(' · '),
    };
  };
  // A single picture has nothing to move to, so its `hint` is overwritten with `undefined` after
  // the spread.
  return (
    <Lightbox
      items={pictures.map(itemOf)}
      index={index}
      onIndexChange={onIndexChange}
      labels={{ ...lightboxLabels(), ...(pictures.length === 1 && { hint: undefined }) }}
      actions={(_, i) => {
        // The index may lie outside the list, in which case no actions are shown.
        const picture = pictures[i];
        return (
          picture && (
            <>
              <DownloadIcon file={picture} tipSide="bottom" />
              {canRevealAttachment() && <RevealMenu file={picture} />}
            </>
          )
        );
      }}
    />
  );
}
