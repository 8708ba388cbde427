/*
 * Derives what the call's window shows about its state: a dot with a short text, and a mood for
 * each cat. Both functions return at the first condition that holds, so the order of the checks is
 * their priority. Errors come first, then a weak connection, then an agent that can't be reached.
 */
import type { CritterState } from 'bolm-ui/critter/poses';
import { translate } from '@/lib/texts/translate';
import type { CallView, CallViewAgent } from './call-view';

type StatusDot = 'error' | 'weak' | 'muted' | 'connecting' | 'speaking' | 'thinking' | 'listening';

const FAULT_LABELS = {
  denied: 'callD1.denied',
  noMic: 'callD1.noMic',
  connect: 'callD1.offline',
} as const;

type Status = Pick<CallView, 'phase' | 'error' | 'weak' | 'unreachable' | 'muted' | 'group'>;

/** Returns the status of the call: the look of its dot, and a short text. */
export function callStatus(view: Status, speaker: CallViewAgent | undefined): [StatusDot, string] {
  const { phase, group } = view;
  if (phase === 'error') return ['error', translate(FAULT_LABELS[view.error?.fault ?? 'connect'])];
  if (view.weak) return ['weak', translate('callD1.weak')];
  // An agent that is speaking has evidently been reached, so the notice gives way while the phase
  // is `speaking`.
  if (view.unreachable && phase !== 'speaking') return ['muted', translate('callD1.away')];
  if (phase === 'connecting') return ['connecting', translate('callD1.connecting')];
  if (phase === 'speaking') {
    const named = group && speaker;
    const label = named
      ? translate('callD1.speakingName', { name: speaker.name })
      : translate('callD1.speaking');
    return ['speaking', label];
  }
  if (view.muted || phase === 'muted') return ['muted', translate('callD1.muted')];
  if (phase === 'working') return ['thinking', translate('callD1.thinking')];
  return ['listening', translate('callD1.listening')];
}

const AT_WORK: CritterState[] = ['thinking', 'working', 'waiting'];

/** Returns the mood of an agent's cat. `speaks` is true for the cat in the speaker's place. */
export function callCatMood(view: Status, { mood }: CallViewAgent, speaks: boolean): CritterState {
  const { phase, group } = view;
  const hears = phase === 'listening' || phase === 'hearing';
  if (phase === 'error') return 'error';
  if (view.weak) return 'waiting';
  if (view.unreachable && phase !== 'speaking') return 'sleeping';
  // This must come before the check for `speaking`, or all cats in a group would talk at once. The
  // others keep a mood that shows work, and otherwise listen or idle.
  if (group && !speaks) return AT_WORK.includes(mood) ? mood : hears ? 'listening' : 'idle';
  if (phase === 'speaking') return 'talking';
  // Muting hides the work of the cat in the speaker's place, just as the status text shows muted
  // before thinking.
  if (view.muted) return 'idle';
  if (phase === 'working') return AT_WORK.includes(mood) ? mood : 'thinking';
  return hears ? 'listening' : 'idle';
}
