import { EventEmitter } from 'node:events';
import { type Electron, hostEvent } from './face';
import { machine } from './settings';

/** On macOS, the time from the first notification until the person allows them. Until then, all of them fail. */
const ANSWER_MS = 1000;
let allowed = process.platform === 'darwin' ? 'unasked' : 'yes';

/** Notifications that are on the screen, oldest first. */
export const shownNotifications: Notification[] = [];

export class Notification extends EventEmitter {
  readonly options: Electron.NotificationConstructorOptions;
  title: string;
  body: string;
  silent: boolean;

  static isSupported = () => true;
  static #heard: ((details: Electron.ActivationArguments) => void) | undefined;
  static handleActivation = (callback: (details: Electron.ActivationArguments) => void) => {
    Notification.#heard = callback;
  };
  /** Reports a click as Windows does, even for a notification from before the application's restart. */
  static pressed(): void {
    if (machine.platform === 'win32') Notification.#heard?.({ type: 'click', arguments: '' });
  }

  constructor(options: Electron.NotificationConstructorOptions = {}) {
    super();
    this.options = options;
    this.title = options.title ?? '';
    this.body = options.body ?? '';
    this.silent = options.silent ?? false;
    if (allowed !== 'unasked') return;
    allowed = 'asking';
    setTimeout(() => (allowed = 'yes'), ANSWER_MS).unref();
  }

  show(): void {
    if (allowed !== 'yes') {
      setImmediate(() => this.emit('failed', hostEvent({}), 'Notifications are not allowed'));
      return;
    }
    if (!shownNotifications.includes(this)) shownNotifications.push(this);
    this.emit('show', hostEvent({}));
  }
  close(): void {
    const at = shownNotifications.indexOf(this);
    if (at < 0) return;
    shownNotifications.splice(at, 1);
    this.emit('close', hostEvent({}));
  }
  /** Simulates a click, which also closes the notification. */
  press(): void {
    this.emit('click', hostEvent({}));
    Notification.pressed();
    this.close();
  }
}
