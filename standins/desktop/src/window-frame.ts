import type { Electron } from './face';
import type { WindowFrame } from './page-drag-zones';

const NONE = { top: 0, width: 0, height: 0 };

/** Returns the area of the system's window buttons if the page renders the title bar, or null if the system does. */
export function frameOf(options: Electron.BrowserWindowConstructorOptions): WindowFrame | null {
  const { frame = true, titleBarStyle = 'default', titleBarOverlay, trafficLightPosition } = options;
  if (frame && titleBarStyle === 'default') return null;
  if (process.platform === 'darwin' && frame) {
    const { x, y } = trafficLightPosition ?? { x: 7, y: 6 };
    return { buttons: { left: x, top: y, width: 52, height: 12 } };
  }
  if (!titleBarOverlay) return { buttons: NONE };
  const { height = 32 } = typeof titleBarOverlay === 'object' ? titleBarOverlay : {};
  return { buttons: { right: 0, top: 0, width: 138, height } };
}
