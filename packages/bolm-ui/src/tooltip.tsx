import { Tooltip as Radix } from 'radix-ui';
import { createContext, type ReactElement, type ReactNode, useContext } from 'react';
import { Kbd } from './kbd';

const InsideProvider = createContext(false);

/** Shared by a page, so that the second tooltip in a row opens without waiting again. */
export function TooltipProvider({ children }: { children: ReactNode }) {
  return (
    <Radix.Provider delayDuration={450} skipDelayDuration={250}>
      <InsideProvider value>{children}</InsideProvider>
    </Radix.Provider>
  );
}

export interface TooltipProps {
  label: ReactNode;
  shortcut?: string;
  side?: 'top' | 'right' | 'bottom' | 'left';
  align?: 'start' | 'center' | 'end';
  /** One element that takes a ref and button or focus properties. */
  children: ReactElement;
}

export function Tooltip({ label, shortcut, side = 'top', align = 'center', children }: TooltipProps) {
  const provided = useContext(InsideProvider);
  if (!label) return children;
  const tip = (
    <Radix.Root>
      <Radix.Trigger asChild>{children}</Radix.Trigger>
      <Radix.Portal>
        <Radix.Content className="bw-tooltip" side={side} align={align} sideOffset={6} collisionPadding={8}>
          {label}
          {shortcut && <Kbd>{shortcut}</Kbd>}
        </Radix.Content>
      </Radix.Portal>
    </Radix.Root>
  );
  return provided ? tip : <TooltipProvider>{tip}</TooltipProvider>;
}
