/*
 * Draws one board matter as a page: its status, the chain of stations where it came up, and a side
 * panel for the station that is open. One hook supplies the card, its stations and the load
 * functions, another holds the id of the open station, and the page joins the two by looking that
 * id up in the list. The status section gets the load function, so refreshing the card there also
 * renews what this page shows. The back button clears the open matter through the board store.
 */
import { IconButton } from 'bolm-ui/icon-button';
import { LoadingSwitch } from 'bolm-ui/loading-switch';
import { Skeleton } from 'bolm-ui/skeleton';
import { translate } from '@/lib/texts/translate';
import { openBoardMatter } from '@/store/board';
import { ErrorFull } from '@/ui/area/area-states';
import { AreaView } from '@/ui/area/area-view';
import type { ConversationParts } from './conversation-parts';
import { goToBoardPlace } from './go-to-place';
import { HistoryChain } from './history-chain';
import { MatterStatus } from './matter-status';
import { useBoardNames } from './names';
import { BoardStationPanel } from './station-panel';
import { StationPlace, stationPlace } from './stations';
import { useMatter } from './use-matter';
import { useStation } from './use-station';

/**
 * Stands in for the status and the history while the card loads. It is hidden from screen readers
 * because the blocks say nothing.
 */
const MatterSkeleton = () => (
  <div className="bd-matter-empty" aria-hidden>
    <Skeleton w={60} h={12} r={6} />
    <Skeleton h={190} r={16} />
    <Skeleton w={70} h={12} r={6} />
    <Skeleton h={150} r={16} />
  </div>
);

/** The page of a matter: its status, and the places where it was discussed. */
export function BoardMatterPage({ cardId, parts }: { cardId: string; parts: ConversationParts }) {
  // An undefined card without a failure means it is still loading. A failure wins over a card that
  // is already there, and a card that is null without a failure leads to the line that there is no
  // card.
  const { card, stations, failure, load, retry } = useMatter(cardId);
  const names = useBoardNames();
  const { openId, open, close } = useStation();
  // Looked up on each render instead of being kept in state, so an open panel gets the new station
  // object after a reload. If no station in the list has this id, the panel isn't drawn, even if
  // openId is still set.
  const station = stations?.find(({ id }) => id === openId);
  // Only null and undefined fall back to the board's own title, so the heading and the line below
  // it read the same until the card is there. An empty title stays empty.
  const title = card?.title ?? translate('board.title');

  return (
    <AreaView label={title}>
      {() => (
        <div className="bd-matter">
          <div className="bd-matter-page">
            <header className="bd-matter-head">
              <IconButton
                icon="chevronLeft"
                label={translate('board.back')}
                tipSide="bottom"
                onClick={() => openBoardMatter(null)}
              />
              <div>
                <h1 className="ar-title" title={title}>
                  {title}
                </h1>
                <p className="bd-quiet">{translate('board.title')}</p>
              </div>
            </header>
            <div className="bd-matter-body bw-scroll">
              <LoadingSwitch loading={card === undefined && !failure} placeholder={<MatterSkeleton />}>
                {failure ? (
                  <ErrorFull
                    text={translate('board.loadFailed')}
                    detail={translate('arb.loadFailedDetail')}
                    cause={failure}
                    onRetry={retry}
                  />
                ) : card ? (
                  <>
                    <h2>{translate('board.detail.stand')}</h2>
                    <MatterStatus card={card} names={names} reload={load} />
                    <h2>{translate('board.history')}</h2>
                    <HistoryChain
                      stations={stations ?? []}
                      names={names}
                      openId={openId}
                      onOpen={(each) => void open(each, names.channel(each.channel_id))}
                    />
                  </>
                ) : (
                  <p className="bd-quiet">{translate('board.noCard')}</p>
                )}
              </LoadingSwitch>
            </div>
          </div>
          {station && (
            <>
              <parts.Resizer />
              <BoardStationPanel
                key={station.id}
                station={station}
                title={stationPlace(station, names)}
                titleNode={<StationPlace station={station} names={names} />}
                channel={names.channel(station.channel_id)}
                parts={parts}
                onOpen={() =>
                  void goToBoardPlace({
                    channelId: station.channel_id,
                    messageId: station.last_message_id,
                    threadRootId: station.thread_root_id,
                  })
                }
                onClose={close}
              />
            </>
          )}
        </div>
      )}
    </AreaView>
  );
}
