/*
 * Starts the stage page with the window's `bolmOnscreen` bridge, which may be undefined.
 */
import type { OnscreenBridge } from '@shared/ipc/kinds/stage';
import { startPage } from '../start-page';
import { StagePage } from './stage-page';

declare global {
  interface Window {
    bolmOnscreen?: OnscreenBridge;
  }
}

startPage(window.bolmOnscreen, StagePage);
