import { screen } from 'electron';
import { forgetRequestedSize, forgetStatuses, keepLooks, noteStatus, runEnded } from './overlay/agents';
import { type AgentLookSource, capsule, overlayEvents, redraw, setRenderer } from './overlay/capsule';
import { capsuleWindow, isShown, visibleBounds, windowBounds } from './overlay/capsule-window';
import { dodge } from './overlay/dodge';
import { goHome, releaseDrag, startDrag } from './overlay/drag';
import { intendedPlace } from './overlay/positions';
import { render } from './overlay/render';
import { EMPTY_STATE } from './overlay/sessions';
import { overlayStop, pageAnswered, stopHere, stopRefused } from './overlay/stop';
import { measureAnswer, unfoldAnswer } from './overlay/voice';
import { dependencies } from './setup';
import { noteStopped } from './stopped-runs';

export {
  overlayActivity,
  overlayCommand,
  overlaySetHinting,
  overlaySetProgress,
} from './overlay/agents';
export { overlayEvents } from './overlay/capsule';
export { overlayControl } from './overlay/rows';
export { overlayStop } from './overlay/stop';
export { overlayVoice } from './overlay/voice';

export function registerOverlayIPC(): void {
  const { host } = dependencies();
  setRenderer(render);
  host.listen('overlay:ready', () => capsuleWindow()?.reportReady());
  host.listen('overlay:mode', (mode) => change({ mode }));
  host.listen('overlay:list', (listOpen) => change({ listOpen }));
  host.listen('overlay:stop', (agentId) => void overlayStop(agentId));
  host.listen('overlay:home', goHome);
  host.listen('overlay:message', unfoldAnswer);
  host.listen('overlay:message-measure', measureAnswer);
  host.listen('overlay:hide-hints', overlayHideHints);
  host.listen('overlay:drag', (phase) => (phase === 'start' ? startDrag() : releaseDrag()));
  host.listen('overlay:open', () => host.getBolmWindow() && void host.revealBolm());

  host.listen('bolm:overlay-agents', keepLooks);
  host.listen('bolm:overlay-status', ({ agentId, state }) => noteStatus(agentId, state));
  host.listen('bolm:overlay-context', forgetStatuses);
  host.listen('bolm:overlay-stop-result', pageAnswered);
  host.listen('bolm:overlay-run', ({ agentId, runId, status }) => {
    if (status === 'stopping') return void stopHere(agentId, runId);
    if (status === 'stop-refused') return stopRefused(agentId, runId);
    // Wherever the person has stopped a run, its later requests to this computer are refused.
    if (status === 'stopped') noteStopped(agentId, runId);
    if (agentId && status && status !== 'running') runEnded(agentId, runId);
  });

  // Wait for the event's other listeners: one of them forgets the known notches, so that they are looked up again.
  const displaysChanged = () => void setImmediate(redraw);
  screen.on('display-added', displaysChanged);
  screen.on('display-removed', displaysChanged);
  screen.on('display-metrics-changed', displaysChanged);
}

function change(part: Partial<typeof capsule.state>): void {
  capsule.state = { ...capsule.state, ...part };
  void redraw();
}

/** Hides agents' hints. These agents can show new ones only after their current work on this computer has ended. */
export const overlayHideHints = (): void => void overlayEvents.emit('hide-hints');

/** Moves the capsule away from where an agent is about to act; resolves once it is out of the way. */
export const overlayDodge = dodge;

/** Returns where the capsule is visible now, in screen points; null if it isn't shown. */
export const overlayRect = visibleBounds;

/** Whether the capsule is at its usual place at the top edge of the screen, where the island may be too. */
export const overlayDocked = (): boolean =>
  isShown() && !capsule.detached && intendedPlace().placement === null;

export const overlayLook = (agentId: string): AgentLookSource | null => capsule.looks.get(agentId) ?? null;

/** Returns the capsule's state for inspection during development. */
export const overlayDebug = () => ({
  state: capsule.state,
  bounds: windowBounds(),
  window: capsuleWindow()?.window ?? null,
});

/** Removes all agents from the capsule, as after a sign-out. */
export function overlayReset(): void {
  capsule.state = { ...EMPTY_STATE };
  capsule.progress.clear();
  capsule.aside = null;
  forgetRequestedSize();
  overlayEvents.emit('reset');
  void redraw();
}
