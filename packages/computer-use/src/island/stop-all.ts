import { overlayControl, overlayStop } from '../overlay';

/** Stops all agents that operate this computer. Each one's row shows whether that worked. */
export function stopAll(): void {
  for (const { id, stopped, stopping } of overlayControl()?.agents ?? [])
    if (!stopped && !stopping) void overlayStop(id);
}
