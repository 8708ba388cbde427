import { recordOf, textOf } from 'bolm-ui/fields';
import type { Message } from '@/lib/records/messages';

/** Fields of a message's meta that hold a card of their own. */
export const CARD_FIELDS = ['question', 'mail_draft', 'device_file', 'preview', 'tile', 'chart'] as const;

/** What a message carries in place of text: its own title, else the service's name for such things. */
export function carriedName({ meta }: Message): string {
  const field = CARD_FIELDS.find((name) => meta?.[name] != null);
  const card = recordOf(field && meta?.[field]);
  return textOf(meta?.title) || textOf(card.title) || textOf(card.name) || field || textOf(meta?.kind);
}
