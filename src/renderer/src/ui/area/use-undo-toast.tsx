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
 * Shows one toast at a time. Render the returned view once, at the end of the page or of the dialog that it belongs
 * to, because nothing outside an open dialog can be clicked.
 */
export function useUndoToast() {
  const [toast, setToast] = useState<UndoToastState | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const shown = useRef(0);
  useEffect(() => () => clearTimeout(timer.current), []);

  const [show] = useState(() => (text: string, undo: (() => void) | null = null, ms = 5000) => {
    clearTimeout(timer.current);
    // Two toasts may be shown in the same millisecond.
    const id = Math.max(Date.now(), shown.current + 1);
    shown.current = id;
    setToast({ id, text, undo, ms });
    timer.current = setTimeout(() => setToast((now) => (now?.id === id ? null : now)), ms);
  });

  const undo = ({ id, undo: act }: UndoToastState) => {
    // A second click before the next render must not undo twice.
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
