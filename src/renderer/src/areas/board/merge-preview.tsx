/*
 * Spells out the direction of a merge before it happens, with the card that goes on the left and
 * the card that stays on the right. It holds no state: the dialog decides the order, and swapping
 * only calls back to it. Both versions are polite live regions, so a changed pick or direction can
 * be announced.
 */
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import type { BoardCard } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import { typesetText } from '@/ui/typeset-text';
import { shortenAtWord } from './cards';

const TITLE = 40;

interface MergePreviewProps {
  merged: BoardCard | undefined;
  kept: BoardCard | undefined;
  /** The card that the dialog was opened for. */
  own: BoardCard;
  busy: boolean;
  /**
   * If it is missing, the direction is fixed and a plain arrow replaces the swap button.
   */
  onSwap?: () => void;
}

/** Shows which of the two cards will be merged into the other. */
export function MergePreview({ merged, kept, own, busy, onSwap }: MergePreviewProps) {
  // One of the two is undefined until a card is picked, or while the search hides the picked one.
  if (!merged || !kept) {
    return (
      <div className="bd-merge-preview" aria-live="polite">
        <p>{translate('board.merge.pick')}</p>
      </div>
    );
  }
  const sentence = translate('board.merge.preview', {
    a: shortenAtWord(merged.title, TITLE),
    b: shortenAtWord(kept.title, TITLE),
  });
  return (
    <div className="bd-merge-preview" aria-live="polite">
      <div className="bd-merge-pair">
        <div>
          {merged === own && <small>{translate('arb.merge.this')}</small>}
          <b title={merged.title}>{merged.title}</b>
        </div>
        {onSwap ? (
          <IconButton icon="swap" label={translate('board.merge.swap')} disabled={busy} onClick={onSwap} />
        ) : (
          <Icon name="arrowRight" size={16} />
        )}
        <div data-stays>
          <small>{translate('arb.merge.keeps')}</small>
          <b title={kept.title}>{kept.title}</b>
        </div>
      </div>
      <p>
        {typesetText(sentence)} {translate('board.merge.previewHint')}
      </p>
    </div>
  );
}
