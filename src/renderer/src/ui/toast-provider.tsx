import { announceStatus } from 'bolm-ui/announce';
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { isFocusFree } from 'bolm-ui/return-focus';
import { type Failures, onErrorWithdrawn, showToast, withoutFailure } from 'bolm-ui/toast';
import { createContext, type ReactNode, useCallback, useContext, useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { toApiError } from '@/lib/api/api-error';
import { type TextKey, translate } from '@/lib/texts/translate';
import { errorText } from './errors';
import './toast-provider.css';

type Undo = () => unknown;
type Tone = 'ok' | 'err';

interface Toast {
  id: number;
  text: string;
  undo?: Undo;
  tone: Tone;
  failures: Failures;
}

export interface ToastContextValue {
  /** `failed` identifies what failed, so that `withdrawError` can remove the toast. */
  show: (text: string, undo?: Undo, tone?: Tone, failed?: string) => void;
  /** Shows that a request failed, and why. */
  showFailure: (titleKey: TextKey, failure: unknown) => void;
}

const NOWHERE: ToastContextValue = { show: () => {}, showFailure: () => {} };
const ToastContext = createContext(NOWHERE);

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
    } catch (failure) {
      context.show(translate('ac.undoFailed'), undo, 'err', toApiError(failure).request);
    }
    hide(id);
  };
  return (
    <div
      ref={announceStatus}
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
  const [context] = useState(() => ({ ...NOWHERE }));
  context.show = (text, undo, tone = 'ok', failed) => {
    lastId.current += 1;
    const id = lastId.current;
    // A success replaces the last one, but no error.
    const stays = (old: Toast) => old.text !== text && (old.tone === 'err' || tone === 'err');
    setToasts((now) => {
      // The new toast also stands for the failures of an older one with the same text.
      const failures = [...now.filter((old) => old.text === text).flatMap((old) => old.failures), failed];
      return [...now.filter(stays), { id, text, undo, tone, failures }];
    });
  };
  context.showFailure = (titleKey, failure) => {
    const { request } = toApiError(failure);
    context.show(`${translate(titleKey)}: ${errorText(failure)}`, undefined, 'err', request);
  };
  useEffect(() => onErrorWithdrawn((failed) => setToasts((now) => withoutFailure(now, failed))), []);
  useEffect(
    () => () => {
      // A save may still fail after the column has closed. The window then shows the error.
      context.show = (text, _undo, tone, failed) => {
        if (tone === 'err') showToast({ title: text, tone: 'error', failed });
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
