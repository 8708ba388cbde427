/*
 * Exposes `bolmCat` to the page, joining the shared talk audio calls with the messages and states
 * of this window.
 */
import type { CatBridge } from '@shared/ipc/kinds/cat';
import { contextBridge } from 'electron';
import { subscribe, tell } from './calls';
import { talkAudio } from './talk-audio';

const bridge: CatBridge = {
  ...talkAudio,
  ready: () => tell('cat:ready')(),
  onState: subscribe('cat:state'),
  hits: tell('cat:hits'),
  click: () => tell('cat:click')(),
  menu: () => tell('cat:menu')(),
  pick: (id) => tell('cat:pick')(String(id)),
  action: (id) => tell('cat:action')(String(id)),
  // Any phase other than `start` counts as the end of the drag.
  drag: (phase) => tell('cat:drag')(phase === 'start' ? 'start' : 'end'),
};

contextBridge.exposeInMainWorld('bolmCat', bridge);
