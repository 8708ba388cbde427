import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { isFocusFree } from 'bolm-ui/return-focus';
import { showToast } from 'bolm-ui/toast';
import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { translate } from '@/lib/texts/translate';
import './toast-provider.css';

type Undo = () => unknown;
type Tone = 'ok' | 'err';

interface Toast {
  id: number;
  text: string;
  undo?: Undo;
  tone: Tone;
}

export interface ToastContextValue {
  show: (text: string, undo?: Undo, tone?: Tone) => void;
}

const ToastContext = createContext<ToastContextValue>({ show: () => {} });

/** Shows toasts in the agent column. Does nothing outside a `ToastProvider`. */
export const useToast = (): ToastContextValue => useContext(ToastContext);

const PLAIN_MS = 2600;
const UNDO_MS = 5000;

export function ToastProvider({ children }: { children: ReactNode }) {
  const [toast, setToast] = useState<Toast | null>(null);
  /** The toast whose undo is running. */
  const [busyId, setBusyId] = useState<number | null>(null);
  const lastId = useRef(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const show: ToastContextValue['show'] = (text, undo, tone = 'ok') => {
    lastId.current += 1;
    const next = { id: lastId.current, text, undo, tone };
    setToast(next);
    startClock(next);
  };
  const startClock = ({ id, undo }: Toast) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => hide(id), undo ? UNDO_MS : PLAIN_MS);
  };
  const hide = (id: number) => setToast((shown) => (shown?.id === id ? null : shown));

  // The object never changes, so pages can keep it.
  const [context] = useState<ToastContextValue>(() => ({ show }));
  context.show = show;

  useEffect(
    () => () => {
      clearTimeout(timer.current);
      // A save may still fail after the column has closed. The window then shows the error.
      context.show = (text, _undo, tone) => {
        if (tone === 'err') showToast({ title: text, tone: 'error' });
      };
    },
    [context],
  );

  /** The element that had the focus before the undo button. It gets the focus back when the toast disappears. */
  const cameFrom = useRef<Element | null>(null);
  useEffect(() => {
    if (toast) return;
    const before = cameFrom.current;
    cameFrom.current = null;
    if (before instanceof HTMLElement && isFocusFree()) before.focus({ preventScroll: true });
  }, [toast]);

  const undo = async ({ id, undo: run }: Toast) => {
    // The toast stays until the undo has finished.
    clearTimeout(timer.current);
    setBusyId(id);
    try {
      await run?.();
      hide(id);
    } catch {
      show(translate('ac.undoFailed'), run, 'err');
    }
    setBusyId((now) => (now === id ? null : now));
  };

  return (
    <ToastContext value={context}>
      {children}
      {toast &&
        createPortal(
          <div
            className="ap-toast"
            role="status"
            data-tone={toast.tone}
            key={toast.id}
            // Moving the mouse over the toast keeps it open, but appearing under a resting mouse doesn't.
            onPointerMove={({ movementX, movementY }) =>
              (movementX || movementY) && clearTimeout(timer.current)
            }
            onPointerLeave={() => busyId === null && startClock(toast)}
            onFocus={(event) => {
              clearTimeout(timer.current);
              cameFrom.current = event.relatedTarget;
            }}
            onBlur={() => busyId === null && startClock(toast)}
          >
            <Icon name={toast.tone === 'err' ? 'alert' : 'check'} size={14} />
            <span className="ap-toast-text">{toast.text}</span>
            {toast.undo && (
              <Button
                variant="ghost"
                size="sm"
                loading={busyId === toast.id}
                onClick={() => void undo(toast)}
              >
                {translate('ac.undo')}
              </Button>
            )}
          </div>,
          document.querySelector('.shell > .ap-col') ?? document.body,
        )}
    </ToastContext>
  );
}
