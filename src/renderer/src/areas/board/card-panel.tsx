/*
 * Renders one board card, found by its id, in a detail panel. A single model from `useCardPanel`
 * holds the card, the load state, the running action and the operations, and the menu and the foot
 * share it, so an action started in one also disables the state buttons of the other. While the
 * model has no card, the same frame holds an error, loading bars or an empty state. Cards for
 * which `isNeedCard` holds get no page link, no merging and no change of state, but lead to their
 * place instead. The only state kept here is whether the merge dialog is open.
 */
import { Button } from 'bolm-ui/button';
import { Menu, MenuItem, MenuLabel, MenuSeparator } from 'bolm-ui/menu';
import { Skeleton } from 'bolm-ui/skeleton';
import { useState } from 'react';
import type { BoardCard } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import { isNeedCard, openBoardMatter } from '@/store/board';
import { isPanelFloating } from '@/store/place/floating-panel';
import { AreaIconButton } from '@/ui/area/area-icon-button';
import { AreaSectionHead } from '@/ui/area/area-lines';
import { AreaDetailPanel } from '@/ui/area/area-panel';
import { AreaEmptyState } from '@/ui/area/area-states';
import { errorText } from '@/ui/errors';
import { CardFacts } from './card-facts';
import { detailLines } from './cards';
import { BoardMergeDialog } from './merge-dialog';
import { BoardNeedAnswer } from './need-answer';
import { useAnswerKeys } from './use-answer-keys';
import { type CardPanelModel, useCardPanel } from './use-card-panel';
import './texts';
import './board.css';
import './card-panel.css';

/**
 * Sizes of the loading bars from top to bottom; a bar without a third value leaves the radius to
 * `Skeleton`. The list is constant, so the index can serve as the key.
 */
const BARS: [width: string, height: number, radius?: number][] = [
  ['80%', 14],
  ['55%', 14],
  ['100%', 9],
  ['90%', 9],
  ['100%', 96, 14],
  ['40%', 9],
  ['60%', 9],
];

/**
 * Fills the panel while there is no card. The error is checked first, so it wins if the model
 * reports an error and loading at once. With neither, the id has led to no card, and the empty
 * state says so.
 */
function NoCard({ panel: { loading, error } }: { panel: CardPanelModel }) {
  if (error) {
    return (
      <AreaEmptyState
        mood="error"
        tone="error"
        catSize={64}
        title={translate('board.refreshFailed')}
        text={errorText(error)}
      />
    );
  }
  if (loading) {
    return (
      <div className="bd-card-empty" role="status" aria-busy aria-label={translate('ar.loading')}>
        {BARS.map(([w, h, r], i) => (
          <Skeleton key={i} w={w} h={h} r={r} />
        ))}
      </div>
    );
  }
  return (
    <AreaEmptyState
      catSize={64}
      title={translate('empty.board.card.title')}
      text={translate('empty.board.card.text')}
    />
  );
}

interface PartProps {
  card: BoardCard;
  panel: CardPanelModel;
}

/**
 * Offers a refresh for every card, and reopening and merging only for cards that aren't need
 * cards. The list for splitting depends on `merged` alone, so it appears whenever other cards were
 * merged into this one. The merge item only calls `onMerge`, as the dialog belongs to the panel
 * and not to the menu.
 */
function CardMenu({ card, panel, onMerge }: PartProps & { onMerge: () => void }) {
  // `busy` names the running action, and null means that none runs. Every item is locked during
  // any action, so that a second one can't start on a card that is about to change.
  const disabled = panel.busy !== null;
  const merged = card.merged ?? [];
  const isReal = !isNeedCard(card);
  return (
    <Menu align="end" trigger={<AreaIconButton icon="more" label={translate('ar.more')} />}>
      <MenuItem
        icon="refresh"
        sub={translate('arb.refreshSub')}
        disabled={disabled}
        onSelect={() => void panel.refresh(card)}
      >
        {translate(panel.busy === 'refresh' ? 'board.refreshing' : 'board.refresh')}
      </MenuItem>
      {isReal && card.stored_state === 'done' && (
        <MenuItem icon="undo" disabled={disabled} onSelect={() => void panel.reopen(card)}>
          {translate('board.reopen')}
        </MenuItem>
      )}
      {isReal && (
        <>
          <MenuSeparator />
          <MenuItem icon="merge" disabled={disabled} onSelect={onMerge}>
            {translate('board.merge.open')}
          </MenuItem>
        </>
      )}
      {merged.length > 0 && (
        <>
          <MenuSeparator />
          <MenuLabel>{translate('board.unmerge')}</MenuLabel>
          {merged.map(({ id, title }) => (
            <MenuItem key={id} disabled={disabled} onSelect={() => void panel.split(id)}>
              <span className="bd-cut" title={title}>
                {title}
              </span>
            </MenuItem>
          ))}
        </>
      )}
    </Menu>
  );
}

function CardFoot({ card, panel }: PartProps) {
  // The spinner shows only while the state changes, but the button is locked during any action:
  // with `busy` at 'refresh' it is disabled without a spinner. `as const` keeps 'primary' a
  // literal type, which the spread into `Button` needs.
  const working = {
    variant: 'primary',
    loading: panel.busy === 'state',
    disabled: panel.busy !== null,
  } as const;
  const go = () => panel.goToPlace(card);
  // Picks the main button. A need card has no state to set here, so its button leads to the
  // message. Otherwise `stored_state` decides and not `state`, which the panel's crumb shows:
  // 'done' offers reopening, and anything else offers marking as done.
  const main = () => {
    if (isNeedCard(card)) {
      return (
        <Button variant="primary" icon="thread" onClick={go}>
          {translate('board.toMessage')}
        </Button>
      );
    }
    return card.stored_state === 'done' ? (
      <Button {...working} icon="undo" onClick={() => void panel.reopen(card)}>
        {translate('board.reopen')}
      </Button>
    ) : (
      <Button {...working} icon="check" onClick={() => void panel.done(card)}>
        {translate('arb.doneAction')}
      </Button>
    );
  };
  return (
    <div className="bd-card-foot">
      <Button variant="ghost" onClick={go}>
        {translate('board.go')}
      </Button>
      {main()}
    </div>
  );
}

/** The side panel of a card: what agents need from the person, the card's status, and its actions. */
export function BoardCardPanel({ id }: { id: string }) {
  // All hooks must run before the return for a missing card below. React requires the same hooks
  // in each render, and the card can appear or vanish while the panel stays mounted.
  const panel = useCardPanel(id);
  const [merging, setMerging] = useState(false);
  const answers = useAnswerKeys();
  const { card } = panel;
  const title = translate('board.title');
  if (!card) {
    return (
      <AreaDetailPanel label={title} crumb={title} onClose={panel.close}>
        <NoCard panel={panel} />
      </AreaDetailPanel>
    );
  }

  // The detail text as separate points: '- Book a room\n\n• Call Ann' gives two lines without
  // bullets. A missing detail gives an empty list, which shows the quiet note instead.
  const lines = detailLines(card);
  const isReal = !isNeedCard(card);
  return (
    <AreaDetailPanel
      label={card.title}
      crumb={translate(`board.col.${card.state}`)}
      onClose={panel.close}
      actions={
        <>
          {isReal && (
            <AreaIconButton
              icon="external"
              label={translate('arb.openPage')}
              onClick={() => {
                // A floating panel would cover the page that opens.
                if (isPanelFloating()) panel.close();
                openBoardMatter(card.id);
              }}
            />
          )}
          <CardMenu card={card} panel={panel} onMerge={() => setMerging(true)} />
        </>
      }
      foot={<CardFoot card={card} panel={panel} />}
    >
      <h2 className="bd-card-title">{card.title}</h2>
      {card.summary && <p className="bd-card-lead">{card.summary}</p>}
      <div ref={answers}>
        {card.needs.map((need) => (
          <BoardNeedAnswer
            key={need.id}
            card={card}
            need={need}
            over={!panel.isOpen(need)}
            onAnswered={panel.answered}
            onWriting={panel.noteWriting}
          />
        ))}
      </div>
      <CardFacts card={card} onGo={() => panel.goToPlace(card)} />
      <AreaSectionHead>{translate('arb.detailLines')}</AreaSectionHead>
      {lines.length > 0 ? (
        <ul className="bd-lines">
          {lines.map((line, i) => (
            <li key={i}>{line}</li>
          ))}
        </ul>
      ) : (
        <p className="bd-quiet">{translate('board.detail.noDetail')}</p>
      )}
      {merging && isReal && (
        <BoardMergeDialog
          card={card}
          cards={panel.cards}
          onBack={() => setMerging(false)}
          onClose={() => setMerging(false)}
          onMerged={async (kept, merged) => {
            // The dialog stays mounted until the merged card is shown. If `showMerged` rejects,
            // the next line doesn't run and the dialog stays open.
            await panel.showMerged(kept, merged);
            setMerging(false);
          }}
        />
      )}
    </AreaDetailPanel>
  );
}
