import { announceStatus } from 'bolm-ui/announce';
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

interface UndoToastProps {
  toast: UndoToastState;
  onUndo: () => void;
  onEnd: () => void;
}

function UndoToast({ toast: { text, undo, ms }, onUndo, onEnd }: UndoToastProps) {
  /** Whether the toast is hovered or has the focus. */
  const [held, setHeld] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the function is new in each render of the page
  useEffect(() => {
    if (held) return;
    const timer = setTimeout(onEnd, ms);
    return () => clearTimeout(timer);
  }, [held, ms]);
  return (
    <div
      ref={announceStatus}
      className="ar-scope ar-toast"
      role="status"
      // Only a moving pointer holds the toast: it may have appeared under a resting one.
      onPointerMove={({ movementX, movementY }) => (movementX || movementY) && setHeld(true)}
      onPointerLeave={() => setHeld(false)}
      onFocus={() => setHeld(true)}
      onBlur={() => setHeld(false)}
    >
      <Icon name="check" size={14} />
      <span>{text}</span>
      {undo && (
        <Button variant="ghost" size="sm" onClick={onUndo}>
          {translate('ar.undo')}
        </Button>
      )}
      {/* Hidden from screen readers, which may read the toast again when its content changes. */}
      {!held && <span aria-hidden className="ar-toast-time" style={{ animationDuration: `${ms}ms` }} />}
    </div>
  );
}

/**
 * Shows one toast at a time. Render the returned view once, at the end of the page or of the dialog that it belongs
 * to, because nothing outside an open dialog can be clicked.
 */
export function useUndoToast() {
  const [toast, setToast] = useState<UndoToastState | null>(null);
  const shown = useRef(0);

  const [show] = useState(() => (text: string, undo: (() => void) | null = null, ms = 5000) => {
    shown.current += 1;
    setToast({ id: shown.current, text, undo, ms });
  });

  const undo = ({ id, undo: act }: UndoToastState) => {
    // A second click before the next render must not undo twice.
    if (shown.current !== id) return;
    shown.current += 1;
    setToast(null);
    act?.();
  };

  const view = toast && (
    <UndoToast key={toast.id} toast={toast} onUndo={() => undo(toast)} onEnd={() => setToast(null)} />
  );
  return [view, show] as const;
}
