/*
 * Draws one marker for each agent's pointer, with an arrow, a name tag and a ring for presses. The
 * position and the side of the tag come ready from the cursor data, and this code adds what
 * depends on the moment or on the other pointers: whether one is idle and how far its tag must be
 * stacked. It has no clock or state of its own, so a pointer turns idle only when the parent
 * renders it with a later `now`.
 */
import type { CSSProperties, ReactNode } from 'react';
import { cx } from '../cx';
import { type Cursor, TAG } from './cursor-step';
import './cursors.css';

/**
 * A pointer counts as idle this long after its last action, in ms.
 */
const IDLE_MS = 6000;
const AVATAR_PX = 20;
/**
 * The actions that draw a ring. Their names also serve as its class names.
 */
const PRESSES = ['click', 'double', 'right'];

interface CursorLayerProps {
  cursors: readonly Cursor[];
  /**
   * The current time in ms, on the same clock as each cursor's `at`.
   */
  now: number;
  className?: string;
  /**
   * Gives the label for screen readers, while the visible tag shows the cursor's own `name`.
   */
  nameOf(cursor: Cursor): string;
  avatarOf(cursor: Cursor, size: number): ReactNode;
}

/** Shows agents' pointers with their names above everything else. Clicks pass through. */
export function CursorLayer({ cursors, now, className, nameOf, avatarOf }: CursorLayerProps) {
  return (
    <div className={cx('bw-cursors', className)}>
      {cursors.map((cursor, i) => {
        const { id, name, color, x, y, action, at, side, level } = cursor;
        // An action at 10000 makes the pointer idle from 16000 on. This also ends the typing dots
        // if no further action arrives.
        const idle = action === 'idle' || now - at >= IDLE_MS;
        // Counts only the earlier pointers whose tags collide with this one, so of three tags in
        // one place, the first gets 0, the next 1 and the last 2. Counting later ones too would
        // give them all the same number. Tags collide when they are less than 160px apart across
        // and 24px down, on the same side and level.
        const stack = cursors.slice(0, i).filter((other) => isUnder(other, cursor)).length;
        // The outer key is the id, so a pointer keeps its element while it moves. The ring and the
        // arrow have `at` in their keys, so React creates them anew for each action, and a second
        // click at the same spot gets a new ring.
        return (
          <div
            key={id}
            className={cx('bw-cursor', side, level, idle && 'idle')}
            style={{ '--cursor': color, '--stack': stack, translate: `${x}px ${y}px` } as CSSProperties}
            role="img"
            aria-label={nameOf(cursor)}
          >
            {PRESSES.includes(action) && <i key={at} className={cx('bw-cursor-ring', action)} />}
            <svg
              key={`arrow${at}`}
              className={cx('bw-cursor-arrow', PRESSES.includes(action) && 'pressed')}
              viewBox="0 0 20 22"
              aria-hidden="true"
            >
              <path d="M2 2 17.500 9.800 10.400 12 7.200 19Z" />
            </svg>
            <span className="bw-cursor-tag">
              <span className="bw-cursor-avatar">{avatarOf(cursor, AVATAR_PX)}</span>
              <span className="bw-cursor-name">{name}</span>
              {action === 'type' && !idle && (
                <span className="bw-cursor-dots">
                  <i />
                  <i />
                  <i />
                </span>
              )}
            </span>
          </div>
        );
      })}
    </div>
  );
}

/** Returns whether two name tags are so close that one would hide the other. */
const isUnder = (other: Cursor, { x, y, side, level }: Cursor): boolean =>
  other.side === side &&
  other.level === level &&
  Math.abs(other.x - x) < TAG.width - 20 &&
  Math.abs(other.y - y) < 24;
