/*
 * Starts the page of pointers with the bridge on `window`, which is typed as optional.
 */
import type { CursorsBridge } from '@shared/ipc/kinds/cursors';
import { startPage } from '../start-page';
import { CursorsPage } from './cursors-page';

declare global {
  interface Window {
    bolmCursors?: CursorsBridge;
  }
}

startPage(window.bolmCursors, CursorsPage);
