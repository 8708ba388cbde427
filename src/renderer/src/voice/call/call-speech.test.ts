/*
 * Checks how the call turns written answers into speech, and how it judges the words that it has
 * heard. The cases go from cleaning and splitting text, through emotion tags and reading an
 * unfinished answer early, to telling an interruption from an echo and choosing phrases. All
 * functions are called directly with fixed strings, so no audio or window is needed.
 */
import { expect, test } from 'vitest';
import { callIntro, pickFiller } from './call-phrases';
import { earlySentence, stripSpokenPrefix } from './early-sentence';
import { parseEmotionTag } from './emotion';
import { isBargeIn, isEcho, newWordsTail } from './heard-words';
import { callTitle, speechText, splitSentences } from './speech-text';

test('formatting, code blocks, images and URLs are not read aloud', () => {
  const answer = [
    '## Stand',
    '- **Fertig**: siehe [Plan](https://x.example/a_(b)) ![Bild](b.png)',
    '1. `npm test` auf https://ci.example/7 ~~nie~~',
    '| A | B_c |',
    '|---|:--:|',
    '```ts',
    'const a = 1;',
    '```',
    'Ende.',
  ].join('\n');
  expect(speechText(answer)).toBe('Stand Fertig: siehe Plan 1. npm test auf nie A B_c Ende.');
  // A code block that is still being written has no closing fence yet, so everything after the
  // opening one must be left out.
  expect(speechText('Hier. ```ts\nnoch. nicht. fertig')).toBe('Hier.');
  expect(speechText('> Wann?\n4. Januar, *alle* Kolleg*innen, 3 * 49 €')).toBe(
    'Wann? 4. Januar, alle Kolleg*innen, 3 * 49 €',
  );
});

test.each([' ', '[', '[a](', '!['])('a long message that only repeats %j is processed quickly', (mark) => {
  // CPU time is measured instead of elapsed time, so that waiting for other processes doesn't
  // count. The value is in microseconds, and the limit is therefore 2000 ms. Work that grows with
  // the square of the length would be far too slow for 200,000 repetitions.
  const start = process.cpuUsage();
  speechText(mark.repeat(200_000));
  expect(process.cpuUsage(start).user / 1000).toBeLessThan(2000);
});

test.each([
  [700, 701, 'x.'],
  [500, 1202, 'y …'],
])('a long text with a full stop after %i characters is cut to %i characters', (dot, length, end) => {
  // With 700 letters, the text ends at the full stop, which is character 701. With 500, that stop
  // comes too early to be used: 500 letters, '. ' and 698 more letters make 1200 characters, and '
  // …' makes 1202.
  const text = `${'x'.repeat(dot)}. ${'y'.repeat(800)}`;
  const spoken = speechText(text);
  expect([spoken.length, spoken.endsWith(end)]).toEqual([length, true]);
});

test.each([
  [
    'Das klappt heute noch ganz sicher. Wir treffen uns ca. um acht Uhr im Büro.',
    ['Das klappt heute noch ganz sicher.', 'Wir treffen uns ca. um acht Uhr im Büro.'],
  ],
  ['Es kostet 3.50 Euro am 3. Mai im Süden.', ['Es kostet 3.50 Euro am 3. Mai im Süden.']],
  ['Wir fahren morgen in den Süd. Danach sehen wir.', ['Wir fahren morgen in den Süd.', 'Danach sehen wir.']],
  ['Okay. Ich schaue nach, was da los ist.', ['Okay. Ich schaue nach, was da los ist.']],
  ['Er sagte „Das geht nicht!“ und ging … Weg', ['Er sagte „Das geht nicht!“', 'und ging …', 'Weg']],
  [
    'Das Regal kostet 1.200 € (inkl. 19 % MwSt.). Passt das?',
    ['Das Regal kostet 1.200 € (inkl. 19 % MwSt.).', 'Passt das?'],
  ],
  ['', []],
])('%j is split into sentences', (text, sentences) => {
  expect(splitSentences(text)).toEqual(sentences);
});

test('a long sentence is cut only at a suitable comma or dash', () => {
  // The result has 5 * count - 1 characters. 80 words without a comma or dash thus stay one piece
  // of 399 characters. A comma stays with the part before the cut, but a dash moves to the part
  // after it.
  const words = (count: number) => 'wort '.repeat(count).trim();
  expect(splitSentences(words(80))).toEqual([words(80)]);
  expect(splitSentences(`${words(20)}, ${words(40)}`)).toEqual([`${words(20)},`, words(40)]);
  expect(splitSentences(`${words(20)} – ${words(30)}`)).toEqual([words(20), `– ${words(30)}`]);
});

test('a long title is cut between words if possible', () => {
  expect(callTitle('**Kurz** und gut')).toBe('Kurz und gut');
  expect(callTitle(`Die Übersicht der offenen Bestellungen ${'x'.repeat(30)}`)).toBe(
    'Die Übersicht der offenen Bestellungen …',
  );
  // Cutting between words would leave just 'Eine', so the long word itself is cut: 4 + 1 + 43
  // characters and ' …' make 50.
  expect(callTitle(`Eine ${'x'.repeat(60)}`)).toBe(`Eine ${'x'.repeat(43)} …`);
});

test.each([
  ['<Flüsternd> Psst', 'flüsternd', 'Psst'],
  ['<happy> Hi', null, '<happy> Hi'],
  ['Na < müde >', null, 'Na < müde >'],
])('the emotion of %j is %s', (text, emotion, rest) => {
  expect(parseEmotionTag(text)).toEqual({ emotion, text: rest });
});

const FIRST = 'Ich habe kurz nachgesehen.';

// A second sentence proves that the first is complete. Without one, the text must have settled and
// end with a punctuation mark. Once a tool has started, even an unfinished sentence is returned,
// but a lone code fence leaves nothing to say.
test.each<[string, boolean, boolean, string | null]>([
  [`${FIRST} Es spricht`, false, false, FIRST],
  [FIRST, false, false, null],
  [FIRST, false, true, FIRST],
  ['Ich habe kurz', false, true, null],
  ['Ich sehe nach', true, false, 'Ich sehe nach'],
  ['```', true, true, null],
])('of %j (tool started: %s, settled: %s), %j is read aloud early', (text, tool, settled, early) => {
  expect(earlySentence(text, tool, settled)).toBe(early);
});

// One differing word per eight spoken words is tolerated, rounded down. `FIRST` has four, so 'hab'
// instead of 'habe' already returns the whole answer. An answer that is shorter than the spoken
// part is returned whole too.
test.each([
  [`${FIRST} Alles – gut.`, FIRST, 'Alles – gut.'],
  [`Ich hab ganz andere Worte. Alles gut.`, FIRST, 'Ich hab ganz andere Worte. Alles gut.'],
  ['Ich habe', FIRST, 'Ich habe'],
  ['Ja.', '–', 'Ja.'],
])('of the answer %j, after %j was read aloud, %j remains', (text, spoken, rest) => {
  expect(stripSpokenPrefix(text, spoken)).toBe(rest);
});

test.each([
  ['ja', 'Ich sehe nach.', false, false],
  ['genau das', 'Das ist genau das Richtige.', false, true],
  ['nein stopp warte mal', 'Das ist genau das Richtige.', true, false],
  ['', 'Hallo', false, true],
])('%j, heard while an agent says %j: interruption %s, echo %s', (heard, spoken, interrupts, echo) => {
  expect([isBargeIn(heard, spoken), isEcho(heard, spoken)]).toEqual([interrupts, echo]);
});

test('the new words of a transcript begin after those already processed', () => {
  expect(newWordsTail('hallo wie  geht es', 'hallo wie')).toBe('geht es');
  expect(newWordsTail('hallo', 'hallo wie')).toBe('');
});

test('the same filler is never said twice in a row', () => {
  const last = pickFiller('de', null, () => 0);
  // The three numbers stand for the start, the middle and the end of the random range. In the name
  // below, `$&` would insert the matched text if it were used as a replacement string, so it must
  // come out unchanged.
  expect([0, 0.5, 0.9999].map((r) => pickFiller('de', last, () => r))).not.toContain(last);
  expect(callIntro('A$&a', 'de')).toBe('Hier ist A$&a.');
});
