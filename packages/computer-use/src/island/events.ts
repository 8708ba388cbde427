import { EventEmitter } from 'node:events';

/** The person's actions at the island that push-to-talk carries out. */
export const islandEvents = new EventEmitter<{
  'talk-stop': [];
  'talk-open': [];
  'talk-action': [id: string];
}>();
