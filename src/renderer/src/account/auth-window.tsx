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

/** Small and fixed while a frame is shown. One frame that follows another leaves the window as it is. */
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
  /** What holds the person here, for styles and tests. */
  gate?: string;
  children: ReactNode;
}

/** Everything the window shows before a person may work. */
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
  // The focus settles only after the event that moves it. A drawing in the midst of an input event would put the old
  // text back into the field, and what was typed would be gone.
  const watchSoon = () => void setTimeout(watch);
  useEffect(watch);

  const sheet = useRef<HTMLDivElement>(null);
  const view = useRef<HTMLElement>(null);
  useEffect(() => {
    const shown = sheet.current?.firstElementChild as HTMLElement | null;
    if (!shown || shown === view.current) return;
    view.current = shown;
    // A view without a field takes the focus itself: a screen reader then reads it.
    if (document.activeElement === document.body) {
      shown.tabIndex = -1;
      shown.focus();
    }
    // In a low window the last view may have been scrolled.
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
