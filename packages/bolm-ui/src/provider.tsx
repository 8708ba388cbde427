import type { ReactNode } from 'react';
import { ToastHost } from './toast';

/** Wraps the content of a window, once, and shows its toasts. */
export function KitProvider({ children }: { children: ReactNode }) {
  return (
    <>
      {children}
      <ToastHost />
    </>
  );
}
