/*
 * Starts the cat's page with the bridge on `window`, which is typed as optional.
 */
import type { CatBridge } from '@shared/ipc/kinds/cat';
import { startPage } from '../start-page';
import { CatPage } from './cat-page';

declare global {
  interface Window {
    bolmCat?: CatBridge;
  }
}

startPage(window.bolmCat, CatPage);
