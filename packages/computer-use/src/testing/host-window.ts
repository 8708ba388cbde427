/*
 * Changes plain fields where a real window would change on the screen, and emits `hide` and
 * `closed` itself, so that listeners run within the same call.
 */
import { EventEmitter } from 'node:events';
import type { Rectangle } from 'electron';

/** Stands in for Electron's `BrowserWindow` and records its state for tests. */
export class HostWindow extends EventEmitter {
  visible = false;
  destroyed = false;
  /**
   * Like a real window, it takes clicks until it is told to ignore the mouse.
   */
  takesClicks = true;
  bounds: Rectangle = { x: 0, y: 0, width: 0, height: 0 };
  opacity = 1;
  webContents = new EventEmitter();
  setAlwaysOnTop() {}
  setFocusable() {}
  isFocused = () => false;
  setVisibleOnAllWorkspaces() {}
  setContentProtection() {}
  setOpacity(opacity: number) {
    this.opacity = opacity;
  }
  setIgnoreMouseEvents(ignore: boolean) {
    this.takesClicks = !ignore;
  }
  setBounds(bounds: Rectangle) {
    this.bounds = bounds;
  }
  getBounds = () => this.bounds;
  isVisible = () => this.visible;
  isDestroyed = () => this.destroyed;
  showInactive() {
    this.visible = true;
  }
  hide() {
    this.visible = false;
    this.emit('hide');
  }
  destroy() {
    this.visible = false;
    // Set before `closed` is emitted, so that listeners already find the window destroyed.
    this.destroyed = true;
    this.emit('closed');
  }
}
