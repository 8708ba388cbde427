import { recordOf } from 'bolm-ui/fields';
import { translate } from '@/lib/texts/translate';
import './texts';

/** Why an agent that has work hasn't begun. */
export function queuedText(queued: unknown, name = ''): string {
  const reason = recordOf(queued).kind ?? queued;
  return translate(reason === 'capacity' ? 'coord.waitsSlot' : 'coord.next', { name }).trim();
}
