/*
 * Turns the capsule's state into the rows its page draws and into the smaller summary that
 * `control` listeners get. Both use the same agent rows, but only the page also gets the row for a
 * spoken answer.
 */
import type { CapsuleRow } from '@shared/capsule/payload';
import { type AgentLookSource, capsule, type OverlayControl, overlayEvents } from './capsule';
import { type CapsuleSession, isLive } from './sessions';

/** The id of the row for a spoken answer. */
export const VOICE_ID = 'zavi-voice';
const MOST_NAME = 80;

/**
 * An empty name in the look falls back to the session's. A stopped session counts as stopped, not
 * as ending, and progress is dropped once the session is no longer live.
 */
function agentRow(session: CapsuleSession): CapsuleRow {
  const { agentId, step, steps, startedAt, cameAt, stopping, stoppedAt, stopError } = session;
  const look = capsule.looks.get(agentId);
  const stopped = stoppedAt !== null;
  return {
    id: agentId,
    name: look?.name || session.name,
    ...lookOf(look),
    guide: look?.guide === true,
    step,
    steps,
    startedAt,
    cameAt,
    ending: !isLive(session) && !stopped,
    stopping,
    stopped,
    stopError,
    progress: isLive(session) ? (capsule.progress.get(agentId) ?? null) : null,
  };
}

/**
 * Returns a list so that `rows` can spread it; it is empty without an answer.
 */
function voiceRow(now: number): CapsuleRow[] {
  const { voice, looks } = capsule;
  if (!voice) return [];
  const { phase, text, agentId = null, name } = voice;
  const look = agentId ? looks.get(agentId) : undefined;
  return [
    {
      id: VOICE_ID,
      name: (name || look?.name || '').slice(0, MOST_NAME),
      ...lookOf(look),
      guide: !agentId || look?.guide === true,
      lookId: agentId,
      step: { kind: 'other' },
      steps: 0,
      startedAt: now,
      cameAt: now,
      ending: false,
      stopping: false,
      stopped: false,
      stopError: null,
      progress: null,
      voice: { phase, text },
    },
  ];
}

const lookOf = (look: AgentLookSource | undefined): Pick<CapsuleRow, 'icon' | 'avatarColor'> => ({
  icon: look?.icon ?? null,
  avatarColor: look?.avatar_color ?? null,
});

export const rows = (now: number): CapsuleRow[] => [
  ...capsule.state.sessions.map(agentRow),
  ...voiceRow(now),
];

/**
 * Null without sessions, even while a spoken answer is open.
 */
export function overlayControl(): OverlayControl | null {
  const { sessions, mode } = capsule.state;
  if (sessions.length === 0) return null;
  return { agents: sessions.map(agentRow), mode, canHideHints: capsule.hinting.size > 0 };
}

/**
 * The JSON of a null control, so nothing is emitted before the first agent appears.
 */
let lastEmitted = 'null';

/** Emits `control` if it has changed. The capsule is often rendered again without such a change. */
export function emitControlChange(): void {
  // The control contains no current time, so an unchanged state gives the same text.
  const control = overlayControl();
  const text = JSON.stringify(control);
  if (text === lastEmitted) return;
  lastEmitted = text;
  overlayEvents.emit('control', control);
}
