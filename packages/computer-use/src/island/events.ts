import { EventEmitter } from 'node:events';

/** What the person does at the island that push-to-talk has to carry out. */
export const islandEvents = new EventEmitter<{
  'talk-stop': [];
  'talk-open': [];
  'talk-action': [id: string];
}>();
