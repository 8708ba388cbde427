/*
 * Exposes `bolmIsland` to the page, joining the shared talk audio calls with the island's own
 * events and messages.
 */
import type { IslandBridge } from '@shared/ipc/kinds/island';
import { contextBridge } from 'electron';
import { subscribe, tell } from './calls';
import { talkAudio } from './talk-audio';

const bridge: IslandBridge = {
  ...talkAudio,
  // Takes no argument, so nothing from the page is sent along.
  ready: () => tell('island:ready')(),
  onState: subscribe('island:state'),
  onHover: subscribe('island:hover'),
  onLevel: subscribe('island:level'),
  onDodge: subscribe('island:dodge'),
  onWing: subscribe('island:wing'),
  hits: tell('island:hits'),
  action: tell('island:action'),
};

contextBridge.exposeInMainWorld('bolmIsland', bridge);
