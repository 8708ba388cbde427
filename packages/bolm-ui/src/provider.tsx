import type { ReactNode } from 'react';
import { ToastHost } from './toast';
import { TooltipProvider } from './tooltip';

/** Around the page tree, once per window. */
export function KitProvider({ children }: { children: ReactNode }) {
  return (
    <TooltipProvider>
      {children}
      <ToastHost />
    </TooltipProvider>
  );
}
