/*
 * Turns cards, files and memories that were already fetched into search results. Each function
 * maps a record to a row, an action and a preview, and resolves agent and channel ids through the
 * maps it is given. Ids missing from those maps are tolerated: the text falls back to a name
 * stored in the record or is left out. Cards and memories are matched against the query here, but
 * files aren't, so the caller must pass only files that belong to it.
 */
import { Icon } from 'bolm-ui/icon';
import { Picture } from 'bolm-ui/picture';
import type { Agent } from '@/lib/records/agents';
import type { BoardCard } from '@/lib/records/board';
import type { FileItem } from '@/lib/records/files';
import type { MemoryEntry, MemoryOrigin } from '@/lib/records/memories';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { memoryWriterKey, normalizeConfidence, normalizeMemoryType } from '@/rules/memories';
import { openBoardCard } from '@/store/board';
import { jumpToMessage } from '@/store/conversations/jump-to-message';
import { openAreaPanel, openMainView } from '@/store/panels';
import { resolveAssetUrl } from '@/store/sending/attachments';
import { getState } from '@/store/state';
import { HighlightedText } from './highlighted-text';
import type { SearchResult } from './search-groups';
import { joined, searchDateTime } from './search-messages';
import type { SearchNames } from './search-names';
import { matchesAllWords, snippetAround } from './search-text';
import '@/areas/board/texts';
import '@/areas/memory/texts';

type Agents = ReadonlyMap<string, Agent>;
type Channels = ReadonlyMap<string, Channel>;

/**
 * Renders nothing for missing or empty text, so that no blank paragraph takes up space.
 */
const Marked = ({ text, query }: { text: string | null | undefined; query: string }) =>
  text ? (
    <p>
      <HighlightedText text={text} query={query} />
    </p>
  ) : null;

export function cardResults(
  query: string,
  cards: readonly BoardCard[],
  agents: Agents,
  channels: Channels,
  names: SearchNames,
): SearchResult[] {
  // Title and summary are searched together, so one word may occur in the title and another in the
  // summary.
  const found = cards.filter(({ title, summary }) => matchesAllWords(query, title, summary));
  return found.map((card) => {
    const column = translate(`board.col.${card.state}`);
    // Unknown agents disappear without leaving a gap: if the second of three ids is unknown, the
    // first and third names are joined by a single comma.
    const workers = card.agent_ids.flatMap((id) => agents.get(id)?.name ?? []).join(', ');
    const { channel_id, channel_name } = card.place;
    // Prefers the name from the loaded channels and falls back to the one stored in the card.
    // Without a channel id the value is falsy, which hides the line in the preview.
    const place = channel_id && (names.place(channels.get(channel_id)) || channel_name);
    return {
      id: `k-${card.id}`,
      group: 'cards',
      lead: <Icon name="board" size={16} />,
      title: card.title,
      sub: joined(column, workers),
      end: translate('ars.card'),
      run: () => openBoardCard({ cardId: card.id, card }),
      // The summary is cut to about 300 characters. If the first match is at position 500, the
      // excerpt begins after the first space from position 420 on, unless there is none before the
      // match.
      preview: () => ({
        icon: 'board',
        kind: joined(translate('ars.cardK', { state: column }), searchDateTime(card.updated_at)),
        title: <HighlightedText text={card.title} query={query} />,
        body: (
          <>
            <Marked text={snippetAround(card.summary ?? '', query, 300, 80)} query={query} />
            {workers && <p className="pal-note">{workers}</p>}
            {place && <p className="pal-note">{place}</p>}
          </>
        ),
        open: translate('ars.openCard'),
        second: { label: translate('board.open'), run: () => openMainView('board') },
      }),
    };
  });
}

/**
 * Returns an empty string for a file without a place, which the callers' `joined` and `&&` rely on
 * to omit it.
 */
function placeOfFile({ place }: FileItem, channels: Channels, names: SearchNames): string {
  if (!place) return '';
  // A channel that isn't loaded is shown by its stored name, so `design` becomes `#design`.
  const room =
    place.kind === 'dm'
      ? translate('ars.dm')
      : names.place(channels.get(place.channel_id)) || `#${place.name}`;
  return place.thread_root_id ? translate('ars.inThread', { place: room }) : room;
}

/**
 * Takes the part after the last dot, if it has one to five letters or digits: `a.tar.gz` gives
 * `GZ`, while `notes` and `a.backup` give an empty string.
 */
const extensionOf = (name: string): string => /\.([a-z0-9]{1,5})$/i.exec(name)?.[1]?.toUpperCase() ?? '';

export function fileResults(
  query: string,
  files: readonly FileItem[],
  channels: Channels,
  names: SearchNames,
): SearchResult[] {
  return files.map((file) => {
    const place = placeOfFile(file, channels, names);
    // Being an image takes precedence over the source, so an image from a preview gets the image
    // icon.
    const icon = file.kind === 'image' ? 'image' : file.source === 'preview' ? 'globe' : 'file';
    const toFiles = () => openMainView('files');
    const { place: at, message_id: messageId } = file;
    // A jump needs both the place and the message id. If either is missing, the result opens the
    // files view instead.
    const toMessage =
      at && messageId
        ? () =>
            void jumpToMessage({
              channelId: at.channel_id,
              messageId,
              threadRootId: at.thread_root_id ?? null,
            })
        : null;
    // False for other kinds of files, which leaves the picture out. For images, the first address
    // present is used, with the thumbnail preferred.
    const picture = file.kind === 'image' && (file.thumbnail_url || file.display_url || file.url);
    // The source is part of the id, so that files from different sources may share an id.
    return {
      id: `f-${file.source}-${file.id}`,
      group: 'files',
      lead: <Icon name={icon} size={16} />,
      title: file.name,
      sub: joined(file.author.name, place),
      end: extensionOf(file.name),
      run: toMessage ?? toFiles,
      // If the main button leads to the message, the second one offers the files view. Otherwise
      // the main button already goes there, and the second is omitted.
      preview: () => ({
        icon,
        kind: joined(
          translate('ars.fileK', { type: extensionOf(file.name) || file.kind }),
          searchDateTime(file.created_at),
        ),
        title: <HighlightedText text={file.name} query={query} />,
        body: (
          <>
            {picture && (
              <Picture key={picture} className="pal-picture" src={resolveAssetUrl(picture)} alt="" />
            )}
            <p className="pal-note">
              {joined(
                translate('ars.fileFrom', { name: file.author.name }),
                place && translate('ars.fileIn', { place }),
              )}
            </p>
          </>
        ),
        open: translate(toMessage ? 'ars.toMessage' : 'ars.inFiles'),
        second: toMessage ? { label: translate('ars.inFiles'), run: toFiles } : undefined,
      }),
    };
  });
}

/**
 * The name in the agent map wins over the label stored with the memory, so a renamed agent appears
 * under its current name. With neither, the result is empty and `joined` gets no writer to show.
 */
function originText(origin: MemoryOrigin | null, agents: Agents): string {
  if (origin?.type === 'user') return translate(memoryWriterKey(getState().contextOrgId));
  const agent = origin?.type === 'agent' && origin.agent_id ? agents.get(origin.agent_id) : undefined;
  const name = agent?.name ?? origin?.label;
  return name ? translate('ars.memBy', { name }) : '';
}

/**
 * The whole content is searched, so a row can appear although its name contains none of the words.
 */
export function memoryResults(
  query: string,
  memories: readonly MemoryEntry[],
  agents: Agents,
): SearchResult[] {
  const found = memories.filter((entry) =>
    matchesAllWords(query, entry.name, entry.description, entry.content),
  );
  return found.map((entry) => {
    // The type is normalised first, because it becomes part of a text key.
    const type = translate(`memory.type.${normalizeMemoryType(entry.type)}`);
    const by = originText(entry.origin, agents);
    return {
      id: `y-${entry.id}`,
      group: 'memory',
      lead: <Icon name="memory" size={16} />,
      title: entry.name,
      sub: joined(type, by),
      end: translate(`memory.conf.${normalizeConfidence(entry.confidence)}`),
      // Opens the view first and then the entry's panel for it. The panel is addressed with a
      // prefix: entry 12 is `m:12`.
      run: () => {
        openMainView('memory');
        openAreaPanel('memory', `m:${entry.id}`);
      },
      preview: () => ({
        icon: 'memory',
        kind: joined(translate('ars.memK', { type }), by),
        title: <HighlightedText text={entry.name} query={query} />,
        body: (
          <>
            <Marked text={entry.description} query={query} />
            <Marked text={snippetAround(entry.content, query, 320, 100)} query={query} />
          </>
        ),
        open: translate('ars.openMemory'),
      }),
    };
  });
}
