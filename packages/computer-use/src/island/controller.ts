import { isDeepStrictEqual } from 'node:util';
import type { IslandAgent } from '@shared/bolm-bridge';
import type { IslandLook, IslandPageNote, IslandState, IslandTalk } from '@shared/ipc/kinds/island';
import { screen } from 'electron';
import { onWaitingApprovals } from '../approval/remote';
import { ensureNotch, knownNotch } from '../floating/notch';
import { overlayControl, overlayDocked, overlayEvents, overlayLook, overlayRect } from '../overlay';
import { reducedMotion } from '../overlay/capsule-window';
import { IS_MAC, OS_SUPPORTED, PLATFORM } from '../platform';
import { dependencies } from '../setup';
import { currentApproval } from './approvals';
import { lookBesideNotch, roomBesideNotch } from './menu-bar';
import { Notes } from './notes';
import { type IslandPlace, islandPlace } from './place';
import { firstSettings, type IslandSettings } from './settings';
import { islandKind } from './state';
import { stopAll } from './stop-all';
import { isStopKeyTaken, registerStopKey } from './stop-key';
import { drawIsland, isIslandHovered, openIslandWindow, registerIslandWindow } from './window';
import { islandWing } from './wing';

/** The island's state. Call `draw` after each change. */
export const island = {
  settings: null as unknown as IslandSettings,
  agents: [] as readonly IslandAgent[],
  talk: null as IslandTalk | null,
  notes: new Notes(() => draw(), isIslandHovered),
  /** Whether the panel for agents at work is open. Unlike in the capsule, only the person can open it. */
  controlMode: 'minimized' as 'expanded' | 'minimized',
  /** The page must be loaded even while nothing is shown, because it records for push-to-talk. */
  prepared: false,
};

/** The state and place that were last rendered. */
let last: [Omit<IslandState, 'now'>, IslandPlace] | null = null;

export function startIsland(): void {
  island.settings = firstSettings();
  if (!OS_SUPPORTED) return;
  const { host } = dependencies();
  registerIslandWindow(() => {
    last = null;
    draw();
  });
  host.listen('bolm:island-agents', (agents) => {
    // After a sign-out, the page may still send agents. The next person must not see them.
    island.agents = host.getToken() ? agents : [];
    draw();
  });
  host.listen('bolm:overlay-agents', draw);
  onWaitingApprovals(draw);
  overlayEvents.on('control', draw);
  overlayEvents.on('placed', draw);
  // Wait for the event's other listeners: one of them forgets the known notches, so that they are looked up again.
  const displaysChanged = () => void setImmediate(draw);
  screen.on('display-added', displaysChanged);
  screen.on('display-removed', displaysChanged);
  screen.on('display-metrics-changed', displaysChanged);
}

/** Renders the island as `island` describes it. */
export function draw(): void {
  if (!OS_SUPPORTED) return;
  const display = screen.getPrimaryDisplay();
  void ensureNotch(display).then(drawNow);
}

function drawNow(): void {
  const { settings } = island;
  const control = overlayControl();
  const { stop } = settings;
  registerStopKey(control && stop && !stop.viaWatcher ? stop.accelerator : null, stopAll);
  if (!control) island.controlMode = 'minimized';

  const place = placeNow();
  const state = stateAt(place);
  if (state.kind !== 'none' || island.prepared) openIslandWindow(place);
  if (place.device === 'notch' && state.kind !== 'none') void lookBesideNotch(draw);
  island.notes.seen(state.kind === 'note');
  if (isDeepStrictEqual([state, place], last)) return;
  last = [state, place];
  drawIsland({ ...state, now: Date.now() }, place);
}

function placeNow(): IslandPlace {
  const display = screen.getPrimaryDisplay();
  const capsule = overlayDocked() ? overlayRect() : null;
  const isHere = capsule && screen.getDisplayMatching(capsule).id === display.id;
  return islandPlace({
    choice: island.settings.place,
    display,
    notch: knownNotch(display),
    capsule: isHere ? capsule : null,
    mac: IS_MAC,
  });
}

function wishesNow(place: IslandPlace) {
  const { agents, notes } = island;
  const control = overlayControl();
  return {
    choice: island.settings.place,
    home: dependencies().host.getToken() !== null,
    ...currentApproval(),
    // The microphone's level is sent to the page in a message of its own.
    talk: island.talk ? { ...island.talk, level: island.talk.level && 0 } : undefined,
    control: control ? { ...control, mode: island.controlMode } : undefined,
    note: notes.current as IslandPageNote | undefined,
    agents: [...agents],
    capsuleHere: place.device !== 'corner' && overlayDocked(),
  };
}

/** Whether a note would be visible now, because nothing more urgent is shown. */
export function hasRoomForNotes(): boolean {
  const note: IslandPageNote = { id: '', kind: 'done', agentId: '', name: '', text: '' };
  return OS_SUPPORTED && islandKind({ ...wishesNow(placeNow()), note }) === 'note';
}

function stateAt(place: IslandPlace): Omit<IslandState, 'now'> {
  const { keyShort, keyLabel, mode, toggleLabel, target, stop } = island.settings;
  const wishes = wishesNow(place);
  const { choice: _choice, home: _home, capsuleHere: _here, ...shown } = wishes;
  const { agents, control, approval, talk, note } = shown;
  const ids = [...agents, ...(control?.agents ?? [])].map(({ id }) => id);
  const kind = islandKind(wishes);
  const room = place.device === 'notch' && roomBesideNotch();
  const seen = kind === 'agents' || kind === 'note' ? agents.length : 0;
  return {
    kind,
    device: place.device,
    stage: place.stage,
    notch: place.notch,
    ...shown,
    looks: looksOf([...ids, approval?.agentId, talk?.agentId, note?.agentId]),
    settings: {
      keyShort,
      keyLabel,
      mode,
      toggleLabel,
      target,
      stopLabel: isStopKeyTaken() ? undefined : stop?.label,
    },
    // While agents operate this computer, their pointer may pass here and must not open the panel.
    hoverOpens: !control,
    reduce: reducedMotion(),
    platform: PLATFORM,
    locale: dependencies().isEnglish() ? 'en' : 'de',
    wing: room ? islandWing(room, seen) : null,
  };
}

function looksOf(ids: (string | null | undefined)[]): Record<string, IslandLook> {
  const looks: Record<string, IslandLook> = {};
  for (const id of ids) {
    const look = id ? overlayLook(id) : null;
    if (id && look) looks[id] = look;
  }
  return looks;
}
