import { overlayControl, overlayStop } from '../overlay';

/** All agents that operate this computer; each shows by itself how it went. */
export function stopAll(): void {
  for (const { id, stopped, stopping } of overlayControl()?.agents ?? [])
    if (!stopped && !stopping) void overlayStop(id);
}
