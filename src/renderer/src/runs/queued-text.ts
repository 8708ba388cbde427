import { recordOf } from 'bolm-ui/fields';
import { translate } from '@/lib/texts/translate';
import './texts';

/** Returns why an agent with work to do hasn't started yet. */
export function queuedText(queued: unknown, name = ''): string {
  const reason = recordOf(queued).kind ?? queued;
  return translate(reason === 'capacity' ? 'coord.waitsSlot' : 'coord.next', { name }).trim();
}
