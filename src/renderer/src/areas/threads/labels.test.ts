/*
 * Checks the rules behind the label dialog with fixed examples: comparing and grouping labels,
 * searching them, updating the picks after a change, cutting a message's label and typesetting
 * texts. Many examples come as a match and a near miss, so loosening one rule makes a neighbouring
 * case fail. The tests share no state, only the small builder for label records.
 */
import { expect, test } from 'vitest';
import type { LabelInfo, Message } from '@/lib/records/messages';
import { replacePickedLabels, topicLabel } from '@/rules/labels';
import { typesetText } from '@/ui/typeset-text';
import { boundedEditDistance, clusterLabels, type LabelRelation, labelRelation } from './label-groups';
import { dedupeLabels, searchLabels } from './label-stats';
import { foldLabel, labelDigits, stemWord } from './label-text';

const info = (label: string, count: number, fields: Partial<LabelInfo> = {}): LabelInfo => ({
  label,
  count,
  ...fields,
});

test('accents, case and word endings are removed to compare labels, and their numbers are found', () => {
  expect(['Straße', 'Café', 'Ärger'].map(foldLabel)).toEqual(['strasse', 'cafe', 'arger']);
  // An ending is only removed where a word remains: 'buses' becomes 'bus', but 'bus' and 'class'
  // keep their s.
  const words = ['rechnungen', 'categories', 'kindern', 'class', 'bus', 'buses', 'tage'];
  expect(words.map(stemWord)).toEqual(['rechnung', 'category', 'kinder', 'class', 'bus', 'bus', 'tage']);
  expect(labelDigits('Q3 2024 plan')).toBe('3 2024');
});

// The rows with null are the near misses. 'Q3' and 'Q4' differ by one character, but different
// numbers mean different labels, and 'Team' and 'Tema' stay apart although 'Login' and 'Logni'
// count as a typo. Labels made only of spaces or signs are related to nothing.
test.each<[string, string, LabelRelation | null]>([
  ['E-Mail', 'email', 'spelling'],
  ['Straße', 'Strasse', 'spelling'],
  ['Rechnung', 'Rechnungen', 'plural'],
  ['Invoice', 'Invoices', 'plural'],
  ['Marketing', 'Marekting', 'typo'],
  ['Login', 'Logni', 'typo'],
  ['Website Relaunch', 'Relaunch Website', 'words'],
  ['Onboarding', 'Onboarding Kunde', 'words'],
  ['Q3 Bericht', 'Q4 Bericht', null],
  ['Team', 'Tema', null],
  ['Steuer', 'Steuererklärung', null],
  ['  ', 'Steuer', null],
  ['--', '··', null],
])('the relation of %s and %s is %s', (a, b, relation) => {
  // Checked in both directions, because the relation must not depend on the order of the labels.
  expect([labelRelation(a, b), labelRelation(b, a)]).toEqual([relation, relation]);
});

test('the edit distance stops counting at its limit', () => {
  // The result is at most the limit plus one: the last pair has no letter in common and would need
  // 8 edits, yet gives 3 with a limit of 2. Two swapped neighbours count as one edit.
  expect(boundedEditDistance('abcdef', 'abc', 2)).toBe(3);
  expect(boundedEditDistance('abcd', 'abdc')).toBe(1);
  expect(boundedEditDistance('abcdefgh', 'zyxwvuts', 2)).toBe(3);
});

test('similar labels are grouped by the most used one, and ambiguous ones are left out', () => {
  const labels = [
    info('Rechnung', 5),
    info('Rechnungen', 3),
    info('rechnung ', 2, { threads: 1 }),
    info('Marketing', 4),
    info('Marekting', 1),
    info('Website Relaunch', 2),
    info('Relaunch Website', 1),
    info('Onboarding', 6),
    info('Onboarding Kunde', 2),
    info('Onboarding Partner', 2),
  ];
  // 'Rechnung' and 'rechnung ' differ only in case and a space, so they become one entry with 5 +
  // 2 = 7, which keeps the threads of the second.
  expect(dedupeLabels(labels).slice(0, 2)).toEqual([
    info('Rechnung', 7, { threads: 1 }),
    info('Rechnungen', 3),
  ]);
  const groups = clusterLabels(labels).map(({ target, members, reason, count }) => [
    target,
    members.map((member) => member.label),
    reason,
    count,
  ]);
  // The first count is the merged 7 plus 3. 'Onboarding' is related to two longer labels at once,
  // so none of the three is grouped.
  expect(groups).toEqual([
    ['Rechnung', ['Rechnung', 'Rechnungen'], 'plural', 10],
    ['Marketing', ['Marketing', 'Marekting'], 'typo', 5],
    ['Website Relaunch', ['Website Relaunch', 'Relaunch Website'], 'words', 3],
  ]);
});

test('search lists the labels that begin with the query first', () => {
  const found = (query: string) =>
    searchLabels(
      ['Alte Rechnung', 'Rechnungen', 'Mahnung'].map((label) => ({ label })),
      query,
    ).map(({ label }) => label);
  // 'Rechnungen' begins with the query and moves ahead of 'Alte Rechnung', where only the second
  // word does. Word endings don't matter, and a query without letters or digits finds everything.
  expect(found('rech')).toEqual(['Rechnungen', 'Alte Rechnung']);
  expect(found('alte rechnungen')).toEqual(['Alte Rechnung']);
  expect(found(' - ')).toHaveLength(3);
});

// The new name goes to the end, and only if one of the old ones was picked. If it is already
// picked in another case, as 'Neu' for 'neu', that spelling stays and no duplicate appears. Null
// just removes the old names.
test.each<[string[], string[], string | null, string[]]>([
  [['Design', 'Login'], ['design', 'designs'], 'Designs', ['Login', 'Designs']],
  [['Login'], ['design'], 'Designs', ['Login']],
  [['a', 'B'], ['a', 'B'], 'b', ['b']],
  [['x', 'Neu'], ['x'], 'neu', ['Neu']],
  [['Alt', 'x'], ['alt'], null, ['x']],
])('picked labels %j, after %j became %s, are %j', (picked, from, target, left) => {
  expect(replacePickedLabels(picked, from, target)).toEqual(left);
});

test('the label of a message is cut to one short line', () => {
  const labelled = (topic_label: unknown, fields: Partial<Message> = {}) =>
    topicLabel({ meta: { topic_label }, ...fields } as Message);
  // The line break and the spaces shrink to single spaces, and 4 + 24 characters make the limit of
  // 28.
  expect(labelled(`  a\n b ${'c'.repeat(40)}`)).toBe(`a b ${'c'.repeat(24)}`);
  expect([labelled(' \n'), labelled(7), labelled('x', { deleted: true }), topicLabel(null)]).toEqual([
    null,
    null,
    null,
    null,
  ]);
});

// Units match exactly, so '5 KG' keeps its normal space. The line of 24 characters ending in 'Stil
// ab.' gets its last two words joined, while the one of 23 characters stays as it is.
test.each([
  ['COVID-19 und E-Mail', 'COVID\u2060-\u206019 und E-Mail'],
  ['5 kg, 5 kgs, 5 KG', '5\u00a0kg, 5 kgs, 5 KG'],
  ['3 Tagen, 2 Tagn', '3\u00a0Tagen, 2 Tagn'],
  ['Kapitel 3, Abschnitt 2', 'Kapitel\u00a03, Abschnitt 2'],
  ['Diese Zeile hat 23 Teil.', 'Diese Zeile hat 23\u00a0Teil.'],
  ['Diese Zeile hat Stil ab.', 'Diese Zeile hat Stil\u00a0ab.'],
  ['Diese Zeile ist so kurz', 'Diese Zeile ist so kurz'],
  ['Donaudampfschifffahrts gesellschaft', 'Donaudampfschifffahrts gesellschaft'],
  ['Die Besprechung beginnt um 10 Uhr', 'Die Besprechung beginnt um\u00a010\u00a0Uhr'],
])('%s is typeset as %j', (text, set) => {
  expect(typesetText(text)).toBe(set);
});
