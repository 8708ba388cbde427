import type { CritterState } from 'bolm-ui/critter/poses';
import { useMotionMode, useReducedMotion } from 'bolm-ui/critter/use-critter-motion';
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { AgentAvatar } from '@/ui/agent-avatar';
import { isMacPlatform } from '@/ui/platform';
import { AuthMascots } from './auth-mascots';
import { isMarkedPasswordInput, pointMascotsAtCaret } from './mascot-gaze';
import './auth-kit.css';
import './auth-window.css';

let frames = 0;

/** Makes the window small and fixed while an `AuthWindow` is shown, even while one replaces another. */
function useCompactWindow(): void {
  useLayoutEffect(() => {
    frames++;
    document.documentElement.dataset.window = 'compact';
    window.bolmBridge?.setAuthWindow(true);
    return () => {
      frames--;
      queueMicrotask(() => {
        if (frames > 0) return;
        delete document.documentElement.dataset.window;
        window.bolmBridge?.setAuthWindow(false);
      });
    };
  }, []);
}

interface AuthWindowProps {
  mood?: CritterState | null;
  /** The reason why the person can't use the workspace yet. */
  gate?: string;
  children: ReactNode;
}

/** The frame of all views that are shown before the person can use the workspace. */
export function AuthWindow({ mood, gate, children }: AuthWindowProps) {
  const column = useRef<HTMLDivElement>(null);
  const [shut, setShut] = useState(false);
  const reducedMotion = useReducedMotion();
  const calm = useMotionMode() === 'performance';
  useCompactWindow();

  const watch = () => {
    const focused = document.activeElement;
    const input = column.current?.contains(focused) && focused instanceof HTMLInputElement ? focused : null;
    const secret = isMarkedPasswordInput(input) && input.type === 'password';
    setShut(secret);
    if (input && !secret && !reducedMotion) pointMascotsAtCaret(input);
  };
  // Wait until the event is over and the focus has settled. A render during an input event would undo the input.
  const watchSoon = () => void setTimeout(watch);
  useEffect(watch);

  const sheet = useRef<HTMLDivElement>(null);
  const view = useRef<HTMLElement>(null);
  useEffect(() => {
    const shown = sheet.current?.firstElementChild as HTMLElement | null;
    if (!shown || shown === view.current) return;
    view.current = shown;
    // A view without a field gets the focus itself, so that a screen reader reads it.
    if (document.activeElement === document.body) {
      shown.tabIndex = -1;
      shown.focus();
    }
    // In a small window, the previous view may have been scrolled.
    column.current?.parentElement?.scrollTo(0, 0);
    document.activeElement?.scrollIntoView({ block: 'nearest' });
  });

  return (
    <div
      className="ob-win"
      data-gate={gate}
      data-mac={isMacPlatform() || undefined}
      data-calm={calm || undefined}
    >
      <div className="ob-title" />
      <header className="ob-brand">
        <AgentAvatar brand still size={18} />
        Zavi Bolm
      </header>
      <main className="ob-auth">
        <div
          className="ob-formcol"
          ref={column}
          onFocusCapture={watchSoon}
          onBlurCapture={watchSoon}
          onClickCapture={watchSoon}
          onInputCapture={watchSoon}
          onKeyUpCapture={watchSoon}
        >
          <AuthMascots shut={shut} mood={mood} />
          <div className="ob-sheet" ref={sheet}>
            {children}
          </div>
        </div>
      </main>
    </div>
  );
}
