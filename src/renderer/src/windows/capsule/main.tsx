/*
 * Starts the capsule's page with the bridge found on `window`.
 */
import type { OverlayBridge } from '@shared/ipc/kinds/capsule';
import { startPage } from '../start-page';
import { CapsulePage } from './capsule-page';

declare global {
  interface Window {
    bolmOverlay?: OverlayBridge;
  }
}

startPage(window.bolmOverlay, CapsulePage);
