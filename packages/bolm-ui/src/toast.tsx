import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { createPortal } from 'react-dom';
import { announceStatus } from './announce';
import { Button } from './button';
import { Icon } from './icon';
import { IconButton } from './icon-button';
import { Listeners } from './listeners';
import { useKitText } from './texts';

interface ToastInput {
  title: string;
  description?: string;
  tone?: 'ok' | 'error' | 'info';
  /**
   * The time in milliseconds until the toast disappears. It pauses while the toast is hovered or has the focus. With
   * `Infinity`, the toast stays until it is closed or newer toasts replace it.
   */
  duration?: number;
  action?: { label: string; onClick: () => void };
  /** Identifies what failed, with all its data, for `withdrawError`. */
  failed?: string;
}

/** The failures that a toast reports. Undefined stands for one that can't be withdrawn. */
export type Failures = readonly (string | undefined)[];

interface ToastItem extends Omit<ToastInput, 'failed'> {
  id: number;
  failures: Failures;
}

const MAX_SHOWN = 3;
let toasts: readonly ToastItem[] = [];
let lastId = 0;
const listeners = new Listeners('toast');

function publish(next: readonly ToastItem[]): void {
  toasts = next;
  listeners.notify();
}

export function showToast({ failed, ...input }: ToastInput): void {
  lastId += 1;
  const isSame = (t: ToastItem) => t.title === input.title && t.description === input.description;
  // A new toast replaces an older one with the same text, and then stands for both failures.
  const failures = [...toasts.filter(isSame).flatMap((t) => t.failures), failed];
  const others = toasts.filter((t) => !isSame(t));
  publish([...others, { ...input, id: lastId, failures }].slice(-MAX_SHOWN));
}

function dismissToast(id: number): void {
  publish(toasts.filter((toast) => toast.id !== id));
}

/** Returns the toasts without those that were only about this failure. */
export function withoutFailure<T extends { failures: Failures }>(
  shown: readonly T[],
  failed: string,
): readonly T[] {
  if (!shown.some(({ failures }) => failures.includes(failed))) return shown;
  return shown
    .map((toast) => ({ ...toast, failures: toast.failures.filter((each) => each !== failed) }))
    .filter(({ failures }) => failures.length > 0);
}

const withdrawals = new Listeners<[failed: string]>('withdrawn error');
/** Notifies other kinds of toasts when something has worked that failed before. */
export const onErrorWithdrawn = withdrawals.subscribe;

/** Removes the error about something that has worked since. */
export function withdrawError(failed: string): void {
  publish(withoutFailure(toasts, failed));
  withdrawals.notify(failed);
}

/** Removes all toasts with an action, since these actions were meant for the person who was signed in before. */
export const withdrawToastOffers = (): void => publish(toasts.filter(({ action }) => !action));

const ICONS = { ok: 'check', error: 'alert', info: 'info' } as const;

function ToastCard({ toast }: { toast: ToastItem }) {
  const { id, title, description, tone = 'ok', action, duration = tone === 'error' ? 8000 : 4500 } = toast;
  const [held, setHeld] = useState(false);
  const left = useRef(duration);
  const text = useKitText();

  useEffect(() => {
    // `setTimeout` would fire immediately with `Infinity`.
    if (held || left.current === Number.POSITIVE_INFINITY) return;
    const from = Date.now();
    const timer = setTimeout(() => dismissToast(id), left.current);
    return () => {
      clearTimeout(timer);
      // After a pause, the toast stays for at least another 1.5 seconds.
      left.current = Math.max(1500, left.current - (Date.now() - from));
    };
  }, [held, id]);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: hovering only pauses the timer
    <div
      className="bw-toast"
      data-tone={tone}
      // Only a moving pointer pauses the timer: the toast may have appeared under a resting one.
      onPointerMove={({ movementX, movementY }) => (movementX || movementY) && setHeld(true)}
      onPointerLeave={() => setHeld(false)}
      onFocus={() => setHeld(true)}
      onBlur={() => setHeld(false)}
    >
      <Icon name={ICONS[tone]} className="bw-toast-icon" />
      <div
        ref={tone === 'error' ? undefined : announceStatus}
        className="bw-toast-text"
        role={tone === 'error' ? 'alert' : 'status'}
      >
        <strong>{title}</strong>
        {description && <span>{description}</span>}
      </div>
      {action && (
        <Button
          size="sm"
          variant="ghost"
          onClick={() => {
            dismissToast(id);
            action.onClick();
          }}
        >
          {action.label}
        </Button>
      )}
      <IconButton icon="x" size="sm" label={text('close')} tip={false} onClick={() => dismissToast(id)} />
    </div>
  );
}

/** Shows the toasts. `KitProvider` renders it once. */
export function ToastHost() {
  const shown = useSyncExternalStore(listeners.subscribe, () => toasts);
  const text = useKitText();
  return createPortal(
    // Open dialogs hide the rest of the page from screen readers, but not the toasts.
    <section className="bw-toasts" aria-label={text('notifications')} data-radix-aria-hidden-exclude>
      {shown.map((toast) => (
        <ToastCard key={toast.id} toast={toast} />
      ))}
    </section>,
    document.body,
  );
}
