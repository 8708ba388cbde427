import { recordOf, textOf } from 'bolm-ui/fields';
import type { Message } from '@/lib/records/messages';

/** The fields of a message's `meta` that contain a card. */
export const CARD_FIELDS = ['question', 'mail_draft', 'device_file', 'preview', 'tile', 'chart'] as const;

/** Names what a message contains instead of text: by its title, or else by the service's name for the kind of card. */
export function unknownCardName({ meta }: Message): string {
  const field = CARD_FIELDS.find((name) => meta?.[name] != null);
  const card = recordOf(field && meta?.[field]);
  return textOf(meta?.title) || textOf(card.title) || textOf(card.name) || field || textOf(meta?.kind);
}
