/*
 * Wraps an area's children in a div with the given class.
 */
import type { ReactNode } from 'react';

export const AreaErrorBoundary = ({
  className,
  children,
}: {
  className: string;
  resetKey?: string | null;
  children: ReactNode;
}) => <div className={className}>{children}</div>;
