/*
 * Starts the island page with the bridge found on `window.bolmIsland`.
 */
import type { IslandBridge } from '@shared/ipc/kinds/island';
import { startPage } from '../start-page';
import { IslandPage } from './island-page';

declare global {
  interface Window {
    bolmIsland?: IslandBridge;
  }
}

startPage(window.bolmIsland, IslandPage);
