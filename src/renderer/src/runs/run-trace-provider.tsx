import type { ReactNode } from 'react';

export const RunTraceProvider = ({ children }: { children: ReactNode }) => children;
