/*
 * Reduces the state of a call to at most two lines of text: what is being said or done now, and
 * what came before it. `callTranscriptLines` tests the phase first, then `muted`, and otherwise
 * falls back to the end of the transcript. While an agent speaks, it hands over to `spokenLines`,
 * which looks up the spoken words in the transcript, so that the rest of that entry can be shown
 * separately.
 */
import type { CallPhase, TranscriptEntry } from './call-state';
import type { CallLine } from './call-view';

export interface TranscriptState {
  phase: CallPhase;
  muted: boolean;
  heard: string;
  said: string;
  speakerId: string | null;
  /** The agent's current activity, while the person waits. */
  step: string | null;
  transcript: readonly TranscriptEntry[];
  group: boolean;
  you: string;
  nameOf: (agentId: string | null | undefined) => string;
  thinkingLine: string;
  mutedLine: string;
}

interface Lines {
  before: CallLine | null;
  now: CallLine | null;
}

/** Returns the two lines that the call's window shows: the current one, and the one before it. */
export function callTranscriptLines(state: TranscriptState): Lines {
  const { phase, transcript, group, you, nameOf } = state;
  const line = (entry: TranscriptEntry | undefined): CallLine | null =>
    entry ? { who: entry.who === 'me' ? you : nameOf(entry.agentId), text: entry.text } : null;
  const last = transcript.at(-1);
  const lastOf = (who: TranscriptEntry['who']) => transcript.findLast((entry) => entry.who === who);

  if (phase === 'connecting' || phase === 'error') return { before: line(last), now: null };
  const heard = state.heard.trim();
  if (phase === 'hearing' && heard) {
    // Spreading `false` adds nothing, so outside a group the line has no `who`.
    return { before: line(last), now: { ...(group && { who: you }), text: heard, caret: true } };
  }
  if (phase === 'speaking' && state.said) return spokenLines(state, line, lastOf('me'));
  if (phase === 'working') {
    // A trailing ellipsis is removed because the next line adds one: "Reading..." becomes
    // "Reading", then "Reading …".
    const step = state.step?.replace(/\s*(?:…|\.\.\.)$/, '');
    const now = { text: step ? `${step} …` : state.thinkingLine, quiet: true };
    return { before: line(lastOf('me') ?? last), now };
  }
  if (state.muted) {
    return { before: line(lastOf('agent') ?? last), now: { text: state.mutedLine, quiet: true } };
  }
  if (!last) return { before: null, now: null };
  const now = group || last.who === 'me' ? line(last) : { text: last.text };
  return { before: line(transcript.at(-2)), now };
}

function spokenLines(
  { said, speakerId, transcript, group, nameOf }: TranscriptState,
  line: (entry: TranscriptEntry | undefined) => CallLine | null,
  asked: TranscriptEntry | undefined,
): Lines {
  const who = group && { who: nameOf(speakerId) };
  // Searches from the end, so words that were said before match the latest entry. If the entry or
  // the state has no agent id, any agent's entry will do.
  const at = transcript.findLastIndex(
    (entry) =>
      entry.who === 'agent' &&
      (!entry.agentId || !speakerId || entry.agentId === speakerId) &&
      entry.text.includes(said),
  );
  // If nothing matches, `at` is -1 and the text is undefined, so `said` is shown alone.
  const text = transcript[at]?.text;
  if (text === undefined) return { before: line(asked), now: { ...who, text: said } };
  // For the text "Hi. All done. Bye." and `said` "All done.", `end` is 4 + 9 = 13: "Hi. All done."
  // is the current text and "Bye." is `later`.
  const end = text.indexOf(said) + said.length;
  const later = text.slice(end).trim();
  return {
    before: line(transcript[at - 1]),
    now: { ...who, text: text.slice(0, end), ...(later && { later }) },
  };
}
