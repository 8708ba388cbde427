/*
 * Lets the person search the board's other cards, pick one and merge it with the card the dialog
 * was opened for. The candidates are scored once, then filtered by the search text and flattened
 * into one list that the keyboard and the pointer share. Focus is meant to stay in the search
 * field, which handles the keys and names the active row through aria-activedescendant. Being
 * active and being picked are separate: moving only changes the active row, and a merge needs a
 * picked one.
 */
import { Button } from 'bolm-ui/button';
import { SearchField } from 'bolm-ui/search-field';
import { type KeyboardEvent, useId, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { BoardCard } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import { mergeBoardCard } from '@/store/board';
import { AreaDialog } from '@/ui/area/area-dialog';
import { AreaEmptyLine, AreaSectionHead } from '@/ui/area/area-lines';
import { typesetText } from '@/ui/typeset-text';
import { useAttempt } from '@/ui/use-attempt';
import { shortenAtWord } from './cards';
import { MergePreview } from './merge-preview';
import { MergeRow } from './merge-row';
import { boardMergeCandidates, type MergeCandidate, matchesAllWords } from './merge-score';
import { useBoardNames } from './names';
import './merge-dialog.css';

interface BoardMergeDialogProps {
  card: BoardCard;
  /** All cards of the board. */
  cards: BoardCard[];
  onBack: () => void;
  onClose: () => void;
  /** Must close the dialog. */
  onMerged: (kept: BoardCard, merged: BoardCard) => void | Promise<void>;
}

/** Lets the person choose the card to merge with, and which of the two remains. */
export function BoardMergeDialog({ card, cards, onBack, onClose, onMerged }: BoardMergeDialogProps) {
  const [search, setSearch] = useState('');
  // An index into the visible rows. It can point past the end when the list shrinks, so readers
  // limit it to the last row.
  const [active, setActive] = useState(0);
  // Kept as an id because the card objects can be replaced while the dialog is open.
  const [pickedId, setPickedId] = useState<string | null>(null);
  const [swapped, setSwapped] = useState(false);
  const { busy, error, setError, attempt } = useAttempt(() => translate('board.merge.failed'));
  const names = useBoardNames();
  const listId = useId();
  const field = useRef<HTMLInputElement>(null);

  // Scoring compares the card with the others word by word, so it is repeated only when the cards
  // change, not on each key typed into the search.
  const { suggested, rest } = useMemo(() => boardMergeCandidates(card, cards), [card, cards]);
  // The fields include the names of places, agents and states as the person reads them, so a
  // search for an agent's name finds that agent's cards.
  const fits = ({ card: other }: MergeCandidate) =>
    matchesAllWords(search, [
      other.title,
      other.summary,
      names.place(other),
      names.agents(other.agent_ids).join(' '),
      translate(`board.col.${other.state}`),
    ]);
  // The second title depends on the suggestions before the search is applied, so it doesn't change
  // while the person types. Groups without a fitting row are dropped with their heading.
  const groups = [
    { title: translate('board.merge.suggested'), rows: suggested.filter(fits), withReasons: true },
    {
      title: translate(suggested.length > 0 ? 'board.merge.others' : 'board.merge.all'),
      rows: rest.filter(fits),
      withReasons: false,
    },
  ].filter(({ rows }) => rows.length > 0);
  // Has the same order as the rows on the screen, so the arrow keys pass from the last suggestion
  // straight to the first of the other cards.
  const visible = groups.flatMap(({ rows }) => rows.map((row) => row.card));
  // With no visible rows the index becomes -1 and activeCard is undefined.
  const activeCard = visible[Math.min(active, visible.length - 1)];
  // Searched among the visible rows only, so a card hidden by the search can't be merged unseen.
  // Its id is kept, and the pick returns once the row fits the search again.
  const picked = visible.find(({ id }) => id === pickedId);
  // A card stored as done may only be merged into another, never be the one that remains.
  const canSwap = card.stored_state !== 'done';
  // Opened for A with B picked, this gives A merged into B, so B remains. After a swap, B is
  // merged into A. Without a pick one of the two is undefined, which merge and the preview both
  // check.
  const [merged, kept] = swapped && canSwap ? [picked, card] : [card, picked];
  const isEmpty = suggested.length + rest.length === 0;

  const rowId = ({ id }: BoardCard) => `${listId}-${id}`;
  const activeId = activeCard && rowId(activeCard);
  // Keeps the active row in sight as the keys move it. With "nearest", a row that is already fully
  // visible doesn't make the list jump.
  useLayoutEffect(() => {
    if (activeId) document.getElementById(activeId)?.scrollIntoView({ block: 'nearest' });
  }, [activeId]);

  // A new search changes which rows are visible, so the old index would point at an unrelated
  // card.
  const find = (text: string) => {
    setSearch(text);
    setActive(0);
  };
  const clear = () => {
    find('');
    field.current?.focus();
  };
  // Also moves the active row, so the arrow keys go on from a clicked card. An error from an
  // earlier attempt is cleared, as it may concern another pair.
  const pick = (other: BoardCard) => {
    setActive(visible.indexOf(other));
    setPickedId(other.id);
    setError('');
  };
  // Only a failure of the merge itself returns the focus to the field. It is thrown again so that
  // attempt learns of it too. onMerged runs after the merge has succeeded and outside the inner
  // try.
  const merge = () => {
    if (!merged || !kept) return;
    attempt(async () => {
      try {
        await mergeBoardCard(merged.id, kept.id);
      } catch (failure) {
        // Wait until the buttons are enabled again.
        setTimeout(() => field.current?.focus());
        throw failure;
      }
      await onMerged(kept, merged);
    });
  };
  // Closing works in steps: nothing happens during a merge, a search text is cleared first, and
  // only the next time does the dialog go back. The cancel button skips this and calls onClose.
  const dismiss = () => {
    if (busy) return;
    if (search) clear();
    else onBack();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const last = visible.length - 1;
    const at = Math.min(active, last);
    // With three rows, last is 2: ArrowDown on row 2 stays there, and ArrowUp on row 0 does too.
    // Keys missing here give undefined and are handled below or left to the field.
    const to = {
      ArrowDown: Math.min(at + 1, last),
      ArrowUp: Math.max(at - 1, 0),
      // If the search field contains text, Home and End move its caret instead.
      ...(search === '' && { Home: 0, End: last }),
    }[event.key];
    if (to !== undefined) {
      // In an empty list last is -1, and active must not be set to that. The key is still
      // consumed.
      if (last >= 0) setActive(to);
    } else if (event.key === 'Enter') {
      // Holding Enter would otherwise pick a card and merge it at once without a second,
      // deliberate press.
      if (event.repeat || !activeCard) return event.preventDefault();
      if (activeCard === picked) merge();
      else pick(activeCard);
    } else return;
    event.preventDefault();
  };

  return (
    <AreaDialog
      label={translate('board.merge.title')}
      title={translate('board.merge.title')}
      className="bd-merge"
      onClose={dismiss}
      onDismiss={dismiss}
      foot={
        <>
          <span className="bd-merge-keys">{translate('arb.merge.keys')}</span>
          <Button variant="ghost" disabled={busy} onClick={onClose}>
            {translate('ar.cancel')}
          </Button>
          <Button variant="primary" loading={busy} disabled={!picked} onClick={merge}>
            {translate('board.merge')}
          </Button>
        </>
      }
    >
      <p>{typesetText(translate('board.merge.lead', { title: shortenAtWord(card.title, 72) }))}</p>
      {!isEmpty && (
        <SearchField
          ref={field}
          value={search}
          onChange={find}
          placeholder={translate('board.merge.search')}
          role="combobox"
          aria-expanded
          aria-controls={listId}
          aria-activedescendant={activeId}
          autoComplete="off"
          onKeyDown={onKeyDown}
        />
      )}
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll the list */}
      <div className="bd-merge-list bw-scroll" tabIndex={0}>
        {visible.length === 0 && (
          <AreaEmptyLine {...(!isEmpty && { action: translate('board.searchClear'), onAction: clear })}>
            {typesetText(translate(isEmpty ? 'board.merge.emptyHint' : 'board.merge.noneHint'))}
          </AreaEmptyLine>
        )}
        <div id={listId} role="listbox" aria-label={translate('board.merge.title')}>
          {groups.map(({ title, rows, withReasons }) => (
            // biome-ignore lint/a11y/useSemanticElements: a group of options, not of form fields
            <div key={title} role="group" aria-label={title}>
              {/* Hidden from screen readers: the group has the same name, and a listbox can't contain headings. */}
              <div aria-hidden>
                <AreaSectionHead>{title}</AreaSectionHead>
              </div>
              {rows.map((candidate) => (
                <MergeRow
                  key={candidate.card.id}
                  id={rowId(candidate.card)}
                  candidate={candidate}
                  names={names}
                  withReasons={withReasons}
                  active={candidate.card === activeCard}
                  picked={candidate.card === picked}
                  onPoint={() => setActive(visible.indexOf(candidate.card))}
                  onPick={() => pick(candidate.card)}
                  onMerge={merge}
                />
              ))}
            </div>
          ))}
        </div>
      </div>
      {!isEmpty && (
        <MergePreview
          merged={merged}
          kept={kept}
          own={card}
          onSwap={
            canSwap
              ? () => {
                  // The click can take the focus to the swap button, but the list's keys work only
                  // in the search field.
                  setSwapped(!swapped);
                  field.current?.focus();
                }
              : undefined
          }
          busy={busy}
        />
      )}
      {error && (
        <p role="alert" className="bd-merge-error">
          {error}
        </p>
      )}
    </AreaDialog>
  );
}
