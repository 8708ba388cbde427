import type { ReactNode } from 'react';
import { ToastHost } from './toast';

/** Around the page tree, once per window: gives toasts their place. */
export function KitProvider({ children }: { children: ReactNode }) {
  return (
    <>
      {children}
      <ToastHost />
    </>
  );
}
