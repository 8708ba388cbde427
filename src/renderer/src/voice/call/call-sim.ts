/*
 * Keeps one simulated call state in a module variable and turns it into sample data for the call's
 * view. A function on the window sets the state and notifies the listeners, so that components
 * using the hook render again with the new value. `simulated` then derives the phase, the flags,
 * the texts and the speaking agent from that state and from the agents it is given. Null means
 * that nothing is simulated.
 */
import { Listeners } from 'bolm-ui/listeners';
import { useSyncExternalStore } from 'react';
import type { Agent } from '@/lib/records/agents';
import { currentLang, translate } from '@/lib/texts/translate';
import type { CallPhase, TranscriptEntry } from './call-state';

/** The states of a call that developers can simulate while they work on its design. */
const CALL_SIM_STATES = [
  'connecting',
  'listening',
  'hearing',
  'thinking',
  'speaking',
  'muted',
  'group',
  'weak',
  'offline',
  'denied',
  'noMic',
  'unreachable',
] as const;
type CallSimState = (typeof CALL_SIM_STATES)[number];

declare global {
  interface Window {
    /** Simulates a state of the call. Without an argument, it lists the states. An unknown state ends the simulation. */
    bolmCallSim?: (state?: string) => readonly CallSimState[] | CallSimState | null;
  }
}

let state: CallSimState | null = null;
const listeners = new Listeners('call simulator');

export const useCallSim = (): CallSimState | null => useSyncExternalStore(listeners.subscribe, () => state);

/** Adds `bolmCallSim` to the window, except in an installed application. */
export function offerCallSim({ protocol, hostname, pathname }: Location = location): void {
  const local = protocol === 'http:' && ['localhost', '127.0.0.1'].includes(hostname);
  if (!local && (protocol !== 'file:' || pathname.includes('.asar/'))) return;
  window.bolmCallSim = (name) => {
    if (name === undefined) return CALL_SIM_STATES;
    // The state must change before the listeners are notified, because `useSyncExternalStore`
    // reads it again at that moment and renders only if it differs.
    state = CALL_SIM_STATES.find((each) => each === name) ?? null;
    listeners.notify();
    return state;
  };
}

const SAMPLES = {
  de: {
    question: 'Sind die Muster für Hamburg schon unterwegs?',
    answer:
      'Ja, sie gingen gestern Nachmittag raus. Der Paketdienst rechnet mit Donnerstag, und ich habe Hannah die Nummer zum Verfolgen geschickt.',
    other:
      'Ich habe die Preisliste gleich mit angepasst. Zwei Zeilen waren veraltet, der Rest stimmt mit dem Katalog überein.',
    followUp: 'Und was ist mit den',
    step: 'Sendungen nachsehen',
  },
  en: {
    question: 'Are the samples for Hamburg on their way yet?',
    answer:
      'Yes, they went out yesterday afternoon. The carrier expects them on Thursday, and I have sent Hannah the tracking number.',
    other:
      'I updated the price list while I was at it. Two lines were out of date, everything else matches the catalogue.',
    followUp: 'And what about the',
    step: 'Looking up shipments',
  },
};

/**
 * The added 1 keeps the full stop. A text without '. ' would give an empty string, since -1 + 1 is
 * 0, so each sample answer needs a second sentence.
 */
const firstSentence = (text: string) => text.slice(0, text.indexOf('. ') + 1);

/**
 * States that aren't listed, namely `listening`, `weak` and `unreachable`, get the phase
 * `listening`.
 */
const PHASES: Partial<Record<CallSimState, CallPhase>> = {
  connecting: 'connecting',
  hearing: 'hearing',
  thinking: 'working',
  speaking: 'speaking',
  group: 'speaking',
  muted: 'muted',
  offline: 'error',
  denied: 'error',
  noMic: 'error',
};
const EMPTY: CallSimState[] = ['connecting', 'denied', 'noMic'];
const UNANSWERED: CallSimState[] = ['thinking', 'unreachable'];

function sampleTranscript(sim: CallSimState, first?: Agent, second?: Agent): TranscriptEntry[] {
  const { question, answer, other } = SAMPLES[currentLang()];
  if (EMPTY.includes(sim)) return [];
  const asked: TranscriptEntry = { who: 'me', text: question };
  if (UNANSWERED.includes(sim)) return [asked];
  const answered: TranscriptEntry = { who: 'agent', text: answer, agentId: first?.id };
  return sim === 'group' ? [answered, { who: 'agent', text: other, agentId: second?.id }] : [asked, answered];
}

/** Returns the simulated state, which replaces the real state of the call. */
export function simulated(sim: CallSimState, focus: Agent | null, agents: readonly Agent[]) {
  const samples = SAMPLES[currentLang()];
  const others = agents.filter(
    (agent) => agent.is_active && agent.kind !== 'guide' && agent.id !== focus?.id,
  );
  // The focused agent comes first even if it is inactive or a guide, because the filter applies to
  // the others. Without any agent, `first` is undefined, so the name becomes an empty string and
  // the speaker null.
  const [first, second, third] = focus ? [focus, ...others] : others;
  const group = sim === 'group';
  const name = first?.name ?? '';
  return {
    phase: PHASES[sim] ?? 'listening',
    muted: sim === 'muted',
    weak: sim === 'weak',
    fault: sim === 'denied' || sim === 'noMic' ? sim : ('connect' as const),
    notice: '',
    heard: sim === 'hearing' ? samples.followUp : '',
    said: firstSentence(group ? samples.other : samples.answer),
    step: samples.step,
    transcript: sampleTranscript(sim, first, second),
    group,
    agents: [first, ...(group ? [second, third] : [])].flatMap((agent) => agent ?? []),
    speakerId: (group ? second : first)?.id ?? null,
    unreachable: sim === 'unreachable' ? translate('callD1.unreachable', { name }) : null,
    // The level is reported once and then stays constant, so there is nothing to unsubscribe.
    onLevel: (listener: (level: number) => void) => {
      listener(0.4);
      return () => {};
    },
  };
}
