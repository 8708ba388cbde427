import type { ReactNode } from 'react';

interface AvatarFrameProps {
  size: number;
  /** The agent's current state, shown as a mark on the avatar. Without a state, there is no mark. */
  status?: 'working' | 'waiting' | 'error' | (string & {}) | null;
  children: ReactNode;
}

/** Shows a mascot with a status mark. */
export function AvatarFrame({ size, status, children }: AvatarFrameProps) {
  return (
    <span className="bw-avatar-frame" style={{ width: size, height: size }}>
      {children}
      {status && <span className="bw-avatar-mark" data-status={status} />}
    </span>
  );
}
