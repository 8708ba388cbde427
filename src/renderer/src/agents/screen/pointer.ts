import type { Point } from './geometry';

const MOVE_EVERY_MS = 33;
const WHEEL_EVERY_MS = 60;
const LINE_PX = 16;
const PAGE_PX = 800;
const BUTTONS = ['left', 'middle', 'right'];

type Send = (message: { type: string; [field: string]: unknown }) => void;

const pixels = (delta: number, mode: number) =>
  Math.round(
    delta * (mode === WheelEvent.DOM_DELTA_LINE ? LINE_PX : mode === WheelEvent.DOM_DELTA_PAGE ? PAGE_PX : 1),
  );

/** Sends the pointer's actions to the remote screen. Combines moves and scrolling, to send fewer messages. */
export class RemotePointer {
  #pressed: string | null = null;
  #at: Point = { x: 0, y: 0 };
  #movedAt = 0;
  #move: ReturnType<typeof setTimeout> | undefined;
  #wheel: ReturnType<typeof setTimeout> | undefined;
  #delta = { x: 0, y: 0, mode: 0 };

  constructor(private readonly send: Send) {}

  #tell(action: string, more: object = {}): void {
    clearTimeout(this.#move);
    this.#move = undefined;
    this.send({ type: 'pointer', action, ...this.#at, ...more });
  }

  down(at: Point, button: number): void {
    this.letGo();
    this.#at = at;
    this.#pressed = BUTTONS[button] ?? 'left';
    this.#tell('down', { button: this.#pressed });
  }

  /** Releases the mouse button at a point. If that is null (outside the picture), the last point inside is used. */
  up(at: Point | null): void {
    if (at) this.#at = at;
    this.letGo();
  }

  letGo(): void {
    if (this.#pressed === null) return;
    const button = this.#pressed;
    this.#pressed = null;
    this.#tell('up', { button });
  }

  move(at: Point): void {
    this.#at = at;
    if (this.#move) return;
    const wait = this.#movedAt + MOVE_EVERY_MS - Date.now();
    const sendMove = () => {
      this.#movedAt = Date.now();
      this.#tell('move');
    };
    if (wait <= 0) sendMove();
    else this.#move = setTimeout(sendMove, wait);
  }

  scroll(at: Point, { deltaX, deltaY, deltaMode }: WheelEvent): void {
    this.#at = at;
    this.#delta = { x: this.#delta.x + deltaX, y: this.#delta.y + deltaY, mode: deltaMode };
    this.#wheel ??= setTimeout(() => {
      const { x, y, mode } = this.#delta;
      const [dx, dy] = [pixels(x, mode), pixels(y, mode)];
      this.#wheel = undefined;
      this.#delta = { x: 0, y: 0, mode: 0 };
      if (dx || dy) this.send({ type: 'scroll', ...this.#at, dx, dy });
    }, WHEEL_EVERY_MS);
  }

  /** Called when the person loses control. Drops everything that isn't sent yet, even the release of a button. */
  forget(): void {
    clearTimeout(this.#move);
    clearTimeout(this.#wheel);
    this.#move = undefined;
    this.#wheel = undefined;
    this.#delta = { x: 0, y: 0, mode: 0 };
    this.#pressed = null;
  }
}
