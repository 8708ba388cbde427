/*
 * Checks the rules behind voice input with plain strings, numbers and sample arrays, so no
 * microphone is needed. The gate cases simulate a recording in steps of 100 ms until it is cut.
 * The thresholds are not imported from the tested modules, so whoever changes one there has to
 * recalculate the expected values here.
 */
import { expect, test } from 'vitest';
import { pcmLevel } from './pcm-capture';
import { joinPiece, mergePieces, setPiece, textAfter, unstableLength } from './transcript';
import { newVoiceGate, voiceGateStep } from './voice-gate';

// A single common word needs at least four letters to count as an overlap: “house” is kept once,
// “the” stays twice. A lone dash has no letters or digits, so it never overlaps.
test.each([
  ['so I think', 'I think we should', 'so I think we should'],
  ['hello there', 'Hello there friend', 'Hello there friend'],
  ['in the', 'the end', 'in the the end'],
  ['a house', 'house party', 'a house party'],
  ['Das war – ', '– genau', 'Das war – – genau'],
  ['', ' Ja ', 'Ja'],
])('the transcripts %j and %j are joined to %j', (text, piece, joined) => {
  expect(joinPiece(text, piece)).toBe(joined);
});

test('transcript pieces are merged by index, in whatever order they arrive', () => {
  const late = setPiece(setPiece([], 2, 'drei'), 0, 'eins');
  expect(mergePieces(late)).toBe('eins drei');
  expect(mergePieces(setPiece(late, 1, 'zwei'))).toBe('eins zwei drei');
  expect(setPiece(late, 1.5, 'x')).toEqual(late);
});

// In the case with “Hau”, the first five and the first six words of the transcript both differ
// from the shown text by two edits. The last position wins, which leaves “Bis dann”.
test.each([
  ['Ja genau', 'ja, genau das  meine ich', 'das meine ich'],
  ['', 'ganz  neu', 'ganz neu'],
  ['Ja genau', 'Ja', ''],
  // The new transcript corrects words that are already shown.
  ['Vielen Dank acht vor dem Hau', 'Vielen Dank, 8 vor dem Haus. Bis dann', 'Bis dann'],
  ['um acht Uhr dreißig und dann', 'um 8:30 Uhr und dann nach Hause', 'nach Hause'],
  ['das und das', 'Das und das und das', 'und das'],
])('after the shown text %j, the transcript %j adds %j', (shown, transcript, words) => {
  expect(textAfter(shown, transcript)).toBe(words);
});

test.each([
  ['Guten Tag zusammen', 'Guten Tag', 8],
  ['Guten Tag', '', 9],
  ['Guten Abend', 'Guten Tag', 11],
  ['  ', 'x', 0],
])('in the transcript %j with the stable part %j, %i characters may change', (text, stable, length) => {
  expect(unstableLength(text, stable)).toBe(length);
});

test('the level is a logarithmic scale from 0 for silence to 1', () => {
  expect(pcmLevel(new Float32Array(64))).toBe(0);
  expect(pcmLevel(new Float32Array(64).fill(-1))).toBe(1);
  // 20 · log10(0.0422) is about -27.5 dB, halfway between -50 and -5.
  expect(pcmLevel(new Float32Array(64).fill(0.0422))).toBeCloseTo(0.5, 2);
});

/** Returns the second at which the gate cuts the recording. `speaks` tells whether the person speaks at a second. */
function cutAt(speaks: (second: number) => boolean): number {
  const gate = newVoiceGate(0);
  // The loop needs no end condition, because the gate cuts at 55 seconds at the latest.
  for (let ms = 0; ; ms += 100) {
    if (voiceGateStep(gate, speaks(ms / 1000) ? 0.6 : 0.1, ms) === 'cut') return ms / 1000;
  }
}

// The last loud reading at 3.9 s plus the pause of 1.8 s gives 5.7. In the last case only the
// readings at 0 and 0.1 s are loud, one too few for speech, so no pause can end it.
test.each<[string, (second: number) => boolean, number]>([
  ['after a pause', (s) => s < 4, 5.7],
  ['not before three seconds', (s) => s < 0.5, 3],
  ['at a short pause after 25 seconds', (s) => s < 26 && s % 1 < 0.7, 26.2],
  ['at the maximum length if nobody speaks', (s) => s < 0.2, 55],
])('speech is cut %s', (_, speaks, second) => {
  expect(cutAt(speaks)).toBeCloseTo(second, 1);
});
