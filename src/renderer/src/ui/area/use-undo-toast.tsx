import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { useEffect, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import './texts';

interface UndoToastState {
  id: number;
  text: string;
  undo: (() => void) | null;
  ms: number;
}

/**
 * One toast of a page; showing another replaces it. Draw the view once, at the end of the page or of the dialog
 * that it belongs to: outside an open dialog nothing can be pressed.
 */
export function useUndoToast() {
  const [toast, setToast] = useState<UndoToastState | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const shown = useRef(0);
  useEffect(() => () => clearTimeout(timer.current), []);

  const [show] = useState(() => (text: string, undo: (() => void) | null = null, ms = 5000) => {
    clearTimeout(timer.current);
    // Two toasts may fall into one millisecond.
    const id = Math.max(Date.now(), shown.current + 1);
    shown.current = id;
    setToast({ id, text, undo, ms });
    timer.current = setTimeout(() => setToast((now) => (now?.id === id ? null : now)), ms);
  });

  const undo = ({ id, undo: act }: UndoToastState) => {
    // A second press before the next drawing must not undo twice.
    if (shown.current !== id) return;
    shown.current += 1;
    clearTimeout(timer.current);
    setToast(null);
    act?.();
  };

  const view = toast && (
    <div className="ar-scope ar-toast" role="status" key={toast.id}>
      <Icon name="check" size={14} />
      <span>{toast.text}</span>
      {toast.undo && (
        <Button variant="ghost" size="sm" onClick={() => undo(toast)}>
          {translate('ar.undo')}
        </Button>
      )}
      <span className="ar-toast-time" style={{ animationDuration: `${toast.ms}ms` }} />
    </div>
  );
  return [view, show] as const;
}
