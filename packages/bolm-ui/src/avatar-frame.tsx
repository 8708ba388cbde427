import type { ReactNode } from 'react';

interface AvatarFrameProps {
  size: number;
  /** What the agent is doing; no mark while it is at rest. */
  status?: 'working' | 'waiting' | 'error' | (string & {}) | null;
  children: ReactNode;
}

/** Puts a status mark on a mascot. */
export function AvatarFrame({ size, status, children }: AvatarFrameProps) {
  return (
    <span className="bw-avatar-frame" style={{ width: size, height: size }}>
      {children}
      {status && <span className="bw-avatar-mark" data-status={status} />}
    </span>
  );
}
