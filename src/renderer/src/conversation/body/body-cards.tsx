import type { ChartHandle } from 'bolm-ui/chart/chart';
import { isCoveredByChart, parseChart } from 'bolm-ui/chart/data';
import { readQuestion } from 'bolm-ui/chat/question-card';
import { isTilePlaceholder, parseTile, tileAttachmentIds } from 'bolm-ui/chat/tile';
import type { ReactNode, Ref } from 'react';
import { normalizeDeviceFile } from '@/attachments/device-file';
import { readPreview } from '@/lib/readers/previews';
import type { Message } from '@/lib/records/messages';
import { PreviewCard } from '@/previews/preview-card';
import { ChartCard } from './chart-card';
import { DeviceFileCard } from './device-file-card';
import { MailDraftCard, readMailDraft } from './mail-draft-card';
import { QuestionMessageCard } from './question-message-card';
import { TileMessageCard } from './tile-message-card';
import type { CARD_FIELDS } from './unknown-cards';

interface BodyCard {
  node: ReactNode;
  /** Whether the message's text is shown above the card. Otherwise, the card replaces it. */
  withText: boolean;
  /** The text to copy from a card that replaces the message's text, in addition to any Markdown that it shows. */
  words?: string;
  /** The ids of attachments that the card shows itself. */
  holds?: readonly string[];
}

export interface BodyView {
  answeredInChat: boolean;
  /** Receives the message's chart, for the menu of its row. */
  chart?: Ref<ChartHandle>;
}

/** Each reader returns one kind of card, or null if the message contains none of that kind. It must never throw. */
type BodyCardReader = (message: Message, view: BodyView) => BodyCard | null;

const lines = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join('\n');

const deviceFile: BodyCardReader = (message) => {
  const file = normalizeDeviceFile(message.author.type, message.meta);
  return file && { node: <DeviceFileCard message={message} file={file} />, withText: true };
};

const preview: BodyCardReader = ({ author, meta }) => {
  const shown = author.type !== 'user' ? readPreview.partial(meta?.preview) : null;
  return shown?.id
    ? {
        node: <PreviewCard key={shown.id} preview={shown} />,
        withText: false,
        words: lines(shown.title, shown.url),
      }
    : null;
};

const mailDraft: BodyCardReader = (message) => {
  const draft = message.author.type !== 'user' ? readMailDraft(message.meta?.mail_draft) : null;
  return (
    draft && {
      node: <MailDraftCard message={message} draft={draft} />,
      withText: false,
      words: lines(draft.subject && `${draft.subject}\n`, draft.text),
    }
  );
};

const question: BodyCardReader = (message, { answeredInChat }) => {
  const asked = message.author.type === 'agent' ? readQuestion(message.meta?.question) : null;
  return (
    asked && {
      node: <QuestionMessageCard message={message} question={asked} answeredInChat={answeredInChat} />,
      withText: false,
      words: lines(...asked.options.map(({ label }) => `- ${label}`)),
    }
  );
};

const chart: BodyCardReader = ({ content, meta }, view) => {
  const spec = parseChart(meta?.chart);
  return (
    spec && {
      node: <ChartCard ref={view.chart} spec={spec} />,
      withText: !isCoveredByChart(content, spec),
      words: spec.title,
    }
  );
};

const tile: BodyCardReader = (message) => {
  const shown = message.author.type === 'agent' ? parseTile(message.meta?.tile) : null;
  return (
    shown && {
      node: <TileMessageCard message={message} tile={shown} />,
      withText: !isTilePlaceholder(message.content),
      words: lines(shown.title, shown.text),
      holds: tileAttachmentIds(shown),
    }
  );
};

/** The readers for the conversation's own kinds of cards. A message shows only the first card that is found in it. */
const ownCards: Record<(typeof CARD_FIELDS)[number], BodyCardReader> = {
  device_file: deviceFile,
  preview,
  mail_draft: mailDraft,
  question,
  chart,
  tile,
};
const readers = Object.values(ownCards);

/** Adds a card that belongs to another feature. */
export const registerBodyCard = (reader: BodyCardReader): void => void readers.unshift(reader);

export const bodyCardOf: BodyCardReader = (message, view) => {
  for (const read of readers) {
    const card = read(message, view);
    if (card) return card;
  }
  return null;
};
