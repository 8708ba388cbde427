/*
 * Simulates icons in the system tray. Each icon adds itself to a shared list when created and
 * leaves it when destroyed, so the list holds the live icons in order of creation. Images, texts
 * and the menu are plain fields that can be read back.
 */
import { EventEmitter } from 'node:events';
import { type Electron, hostEvent } from './face';
import type { Menu } from './menu';
import { machine } from './settings';

export const trays: Tray[] = [];

export class Tray extends EventEmitter {
  image: Electron.NativeImage | string;
  pressedImage: Electron.NativeImage | string | undefined;
  menu: Menu | null = null;
  toolTip = '';
  title = '';
  #destroyed = false;

  constructor(image: Electron.NativeImage | string, _guid?: string) {
    super();
    this.image = image;
    trays.push(this);
  }

  setImage = (image: Electron.NativeImage | string) => {
    this.image = image;
  };
  setPressedImage = (image: Electron.NativeImage | string) => {
    this.pressedImage = image;
  };
  setToolTip = (toolTip: string) => {
    this.toolTip = toolTip;
  };
  setTitle = (title: string) => {
    this.title = title;
  };
  getTitle = () => this.title;
  setContextMenu = (menu: Electron.Menu | null) => {
    // On macOS, replacing the menu closes it if it is open.
    if (machine.platform === 'darwin') this.closeContextMenu();
    // Assigned after closing, because `closeContextMenu` acts on the menu stored here.
    this.menu = menu as unknown as Menu | null;
  };
  popUpContextMenu = (menu?: Electron.Menu) => {
    // A menu passed in takes precedence over the stored one. With neither, nothing opens.
    const shown = (menu as unknown as Menu | undefined) ?? this.menu;
    shown?.popup();
  };
  closeContextMenu = () => this.menu?.closePopup();
  getBounds = () => ({ x: 1700, y: 0, width: 24, height: 24 });
  setIgnoreDoubleClickEvents = () => {};
  displayBalloon = () => {};
  isDestroyed = () => this.#destroyed;
  destroy = () => {
    this.#destroyed = true;
    const at = trays.indexOf(this);
    // On a second call the index is -1, and `splice` would then remove the last remaining icon.
    if (at >= 0) trays.splice(at, 1);
  };

  /** Simulates a click on the icon. */
  press(button: 'click' | 'right-click' | 'double-click'): void {
    // The point is the center of the icon's bounds: 1700 + 24 / 2 = 1712 and 0 + 24 / 2 = 12.
    this.emit(
      button,
      hostEvent({ altKey: false, ctrlKey: false, metaKey: false, shiftKey: false }),
      this.getBounds(),
      { x: 1712, y: 12 },
    );
  }
}
