import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { isFocusFree } from 'bolm-ui/return-focus';
import { showToast } from 'bolm-ui/toast';
import { createContext, type ReactNode, useCallback, useContext, useEffect, useRef, useState } from 'react';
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

interface ToastCardProps {
  toast: Toast;
  hide: (id: number) => void;
}

function ToastCard({ toast: { id, text, undo, tone }, hide }: ToastCardProps) {
  const context = useToast();
  /** Whether the toast is hovered or has the focus. */
  const [held, setHeld] = useState(false);
  /** Whether the undo is running. */
  const [busy, setBusy] = useState(false);
  useEffect(() => {
    if (held || busy) return;
    const timer = setTimeout(() => hide(id), undo ? UNDO_MS : PLAIN_MS);
    return () => clearTimeout(timer);
  }, [held, busy, undo, hide, id]);

  /** The element that had the focus before the undo button. It gets the focus back when the toast disappears. */
  const cameFrom = useRef<Element | null>(null);
  useEffect(
    () => () => {
      const before = cameFrom.current;
      if (before instanceof HTMLElement && isFocusFree()) before.focus({ preventScroll: true });
    },
    [],
  );

  const takeBack = async () => {
    setBusy(true);
    try {
      await undo?.();
    } catch {
      context.show(translate('ac.undoFailed'), undo, 'err');
    }
    hide(id);
  };
  return (
    <div
      className="ap-toast"
      role="status"
      data-tone={tone}
      // Moving the mouse over the toast keeps it open, but appearing under a resting mouse doesn't.
      onPointerMove={({ movementX, movementY }) => (movementX || movementY) && setHeld(true)}
      onPointerLeave={() => setHeld(false)}
      onFocus={(event) => {
        setHeld(true);
        cameFrom.current = event.relatedTarget;
      }}
      onBlur={() => setHeld(false)}
    >
      <Icon name={tone === 'err' ? 'alert' : 'check'} size={14} />
      <span className="ap-toast-text">{text}</span>
      {undo && (
        <Button variant="ghost" size="sm" loading={busy} onClick={() => void takeBack()}>
          {translate('ac.undo')}
        </Button>
      )}
    </div>
  );
}

export function ToastProvider({ children }: { children: ReactNode }) {
  const [toasts, setToasts] = useState<readonly Toast[]>([]);
  const lastId = useRef(0);
  const hide = useCallback((id: number) => setToasts((now) => now.filter((toast) => toast.id !== id)), []);

  // The object never changes, so pages can keep it.
  const [context] = useState<ToastContextValue>(() => ({ show: () => {} }));
  context.show = (text, undo, tone = 'ok') => {
    lastId.current += 1;
    const next = { id: lastId.current, text, undo, tone };
    // A success replaces the last one, but no error.
    const stays = (old: Toast) => old.text !== text && (old.tone === 'err' || tone === 'err');
    setToasts((now) => [...now.filter(stays), next]);
  };
  useEffect(
    () => () => {
      // A save may still fail after the column has closed. The window then shows the error.
      context.show = (text, _undo, tone) => {
        if (tone === 'err') showToast({ title: text, tone: 'error' });
      };
    },
    [context],
  );

  return (
    <ToastContext value={context}>
      {children}
      {toasts.length > 0 &&
        createPortal(
          <div className="ap-toasts">
            {toasts.map((toast) => (
              <ToastCard key={toast.id} toast={toast} hide={hide} />
            ))}
          </div>,
          document.querySelector('.shell > .ap-col') ?? document.body,
        )}
    </ToastContext>
  );
}
