/*
 * Exposes `bolmCursors`, through which the page reports that it's ready and then receives states.
 */
import type { CursorsBridge } from '@shared/ipc/kinds/cursors';
import { contextBridge } from 'electron';
import { subscribe, tell } from './calls';

const bridge: CursorsBridge = {
  ready: () => tell('cursors:ready')(),
  onState: subscribe('cursors:state'),
};

contextBridge.exposeInMainWorld('bolmCursors', bridge);
