import { Lightbox } from 'bolm-ui/chat/lightbox';
import { parseTile, type Tile, type TileImage } from 'bolm-ui/chat/tile';
import { TileCard, type TileCardProps, tileLabels } from 'bolm-ui/chat/tile-card';
import { Listeners } from 'bolm-ui/listeners';
import { ErrorBox } from 'bolm-ui/tools/error-box';
import { useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { lightboxLabels } from '@/attachments/picture-lightbox';
import { readKeptFields, useKeptText } from '@/composer/use-kept-text';
import { toApiError } from '@/lib/api/api-error';
import type { Message } from '@/lib/records/messages';
import { currentLang, type TextKey, translate } from '@/lib/texts/translate';
import { hiddenHost, openUrlExternally } from '@/rich-text/links';
import { resolveAssetUrl } from '@/store/sending/attachments';
import { finishAtQuit } from '@/store/sending/finish-at-quit';
import { applyTileResult, reloadMessage } from '@/store/sending/questions';
import { getApi, getState, useStore } from '@/store/state';
import { formatDayTime } from '@/ui/dates';
import { ModuleIcon } from '@/ui/module-icon';
import { errorBoxLabels } from '@/ui/tool-labels';
import { useDialogError } from '@/ui/use-dialog-error';
import { ChartCard } from './chart-card';
import { tileActionError } from './tile-error';
import './tile-texts';

const CHART_HEIGHT = 200;

function mediaUrl({ thumb, url }: TileImage, size: 'thumb' | 'full'): string | null {
  const path = size === 'thumb' ? thumb || url : url || thumb;
  return path ? resolveAssetUrl(path) : null;
}

const versionOf = ({ state, rev }: Tile) => `${state} ${rev}`;

/** Returns equal strings for two tiles that look the same. The service can sign an address again each time. */
const contentOf = ({ rev: _, ...tile }: Tile) =>
  JSON.stringify(tile, function (key, value) {
    // Only a picture's id can be an address.
    const isAddress = key === 'url' || key === 'thumb' || (key === 'id' && 'thumb' in this);
    return isAddress ? value?.split('?')[0] : value;
  });

const isDecided = ({ state }: Tile) => state === 'working' || state === 'done' || state === 'declined';

/** Returns a function that sends the chosen action, and its error. A click during a request sends no second one. */
function useTileAction(message: Message, tile: Tile, onDone: () => void) {
  const [failed, setFailed] = useState<{ key: TextKey; over: string } | null>(null);
  const [, , tellIfGone] = useDialogError(tile.title || message.author.name || undefined);
  const running = useRef<Promise<void>>(undefined);
  const latest = useRef(tile);
  latest.current = tile;

  const fail = (key: TextKey, over: Tile) => {
    setFailed({ key, over: versionOf(over) });
    tellIfGone(translate(key));
  };
  const showFailure = (failure: unknown, pressed: Tile) => {
    const { key, tile: newer } = tileActionError(failure);
    applyTileResult(message, { tile: newer });
    const { refused } = toApiError(failure);
    if (key) fail(key, parseTile(newer) ?? (refused ? latest.current : pressed));
  };

  /** The last request, if it got no response. It may have worked: a retry uses its id, so that it runs only once. */
  const unanswered = useRef<{ what: string; requestId: string }>(undefined);

  const send: TileCardProps['onAction'] = async (action, inputs, newId) => {
    setFailed(null);
    const pressed = latest.current;
    const what = JSON.stringify([versionOf(pressed), action.id, inputs]);
    const isRetry = unanswered.current?.what === what;
    const requestId = isRetry ? unanswered.current!.requestId : newId;
    const { contextOrgId } = getState();

    // A tile that changed during a disconnect must be shown before the person acts on it.
    try {
      const newest = parseTile((await reloadMessage(message))?.meta?.tile);
      if (!newest) return fail('tile.errorGone', pressed);
      if (contentOf(newest) !== contentOf(pressed)) {
        if (newest.state === 'open') fail('tile.changed', newest);
        else if (isRetry && isDecided(newest)) onDone();
        return;
      }
    } catch (failure) {
      return showFailure(failure, pressed);
    }

    unanswered.current = undefined;
    try {
      const result = await getApi()!.tileAction(message.id, action.id, inputs, requestId, contextOrgId);
      onDone();
      applyTileResult(message, result);
    } catch (failure) {
      const { refused } = toApiError(failure);
      if (!refused) unanswered.current = { what, requestId };
      // The tile already shows that the action worked: only the response got lost.
      if (!refused && isDecided(latest.current)) onDone();
      showFailure(failure, pressed);
    }
  };
  const act: TileCardProps['onAction'] = (...request) => {
    if (running.current) return running.current;
    const releaseQuit = finishAtQuit();
    running.current = (send(...request) as Promise<void>).finally(() => {
      running.current = undefined;
      releaseQuit();
    });
    return running.current;
  };
  // The error disappears once the tile has changed.
  return { error: failed?.over === versionOf(tile) ? failed.key : null, act };
}

/** The edits sent with an action, by message id. Cards share them: a channel and a thread can show the same tile. */
const sent = new Map<string, string>();
const sentChanges = new Listeners('sent tile edits');

/**
 * Keeps the text in a tile's fields while the person is in another view. Only an action of their own clears it: the
 * tile may expire, or be decided elsewhere, while they are writing.
 */
function useKeptEdits(message: Message, tile: Tile) {
  const [text, write] = useKeptText(`tile:${message.id}`);
  const sentText = useSyncExternalStore(sentChanges.subscribe, () => sent.get(message.id));
  const over = tile.state !== 'open' && text !== '' && text === sentText;
  // The action that sent the edits may still fail: then they are shown again.
  const settled = over && tile.state !== 'working';
  useEffect(() => {
    if (settled) write('');
  }, [settled, write]);
  const written: NonNullable<TileCardProps['written']> = [
    useMemo(() => readKeptFields(over ? '' : text), [over, text]),
    (edits) => write(JSON.stringify(edits)),
  ];
  const noteSent = () => {
    sent.set(message.id, text);
    sentChanges.notify();
  };
  return { written, noteSent };
}

/** Shows an agent's tile, on which the person can fill in fields and choose an action. */
export function TileMessageCard({ message, tile }: { message: Message; tile: Tile }) {
  const { written, noteSent } = useKeptEdits(message, tile);
  const { error, act } = useTileAction(message, tile, noteSent);
  const [shown, setShown] = useState<{ images: readonly TileImage[]; index: number } | null>(null);
  const hasIcon = useStore((state) => tile.module !== null && tile.module in state.moduleIcons);
  const caption = `${message.author.name ?? ''} · ${formatDayTime(message.created_at)}`;
  return (
    <>
      <TileCard
        className="tile-card"
        tile={tile}
        labels={tileLabels[currentLang()]}
        art={hasIcon && <ModuleIcon name={tile.module} size={14} box={20} />}
        imageUrl={mediaUrl}
        renderChart={(spec) => (
          <ChartCard spec={{ ...spec, id: `tile-${message.id}` }} height={CHART_HEIGHT} />
        )}
        onAction={act}
        written={written}
        onLink={openUrlExternally}
        hiddenHost={hiddenHost}
        onImage={(_image, index, images) => setShown({ images, index: Math.max(0, index) })}
      >
        {error && (
          <div role="alert">
            <ErrorBox variant="line" error={translate(error)} labels={errorBoxLabels()} />
          </div>
        )}
      </TileCard>
      {shown && (
        <Lightbox
          items={shown.images.map((image) => ({
            src: mediaUrl(image, 'full') ?? '',
            name: tile.title,
            meta: caption,
          }))}
          index={shown.index}
          onIndexChange={(index) => setShown(index === null ? null : { ...shown, index })}
          labels={lightboxLabels()}
        />
      )}
    </>
  );
}
