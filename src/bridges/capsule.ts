/*
 * Exposes `bolmOverlay` to the page, turning its calls into one-way messages to the application
 * process and passing events back to callbacks. Several arguments are first reduced to plain
 * booleans, text or numbers.
 */
import type { OverlayBridge } from '@shared/ipc/kinds/capsule';
import { contextBridge } from 'electron';
import { subscribe, tell } from './calls';

const bridge: OverlayBridge = {
  ready: () => tell('overlay:ready')(),
  onState: subscribe('overlay:state'),
  onGoo: subscribe('overlay:goo'),
  onHoverReset: subscribe('overlay:hover-reset', (callback) => () => callback()),
  setMode: tell('overlay:mode'),
  setList: (open) => tell('overlay:list')(open === true),
  stop: (agentId) => tell('overlay:stop')(String(agentId)),
  home: () => tell('overlay:home')(),
  setMessage: (open) => tell('overlay:message')(open === true),
  // A missing measure is sent as height 0 with both flags false, and a height that isn't a number
  // becomes 0 too.
  measureMessage: (measure) =>
    tell('overlay:message-measure')({
      overflow: measure?.overflow === true,
      height: Number(measure?.height) || 0,
      wide: measure?.wide === true,
    }),
  hideHints: () => tell('overlay:hide-hints')(),
  drag: (phase) => tell('overlay:drag')(phase === 'start' ? 'start' : 'end'),
  openApp: () => tell('overlay:open')(),
};

contextBridge.exposeInMainWorld('bolmOverlay', bridge);
