/*
 * Checks the mention helpers with small texts, from the name being typed to the suggested
 * candidates. In the tables of cases, a text's caret is given as an index, as a bar, or is simply
 * the end of the text. The handle `nora` stands for the known names wherever a helper asks whether
 * a handle exists.
 */
import { expect, test } from 'vitest';
import type { Agent } from '@/lib/records/agents';
import type { Human } from '@/lib/records/people';
import {
  isComplete,
  mentionBefore,
  mentionCandidates,
  mentionedSlugs,
  mentionQueryAt,
  removeMention,
  splitMentions,
} from './mentions';

// With the caret at 9, the `@` at 4 gives the query from 5 to 9, in lower case. At 10, the query
// would contain the space, which no handle has. In `mail@example`, a letter comes right before the
// `@`.
test.each([
  ['@', 1, { start: 0, query: '' }],
  ['Hi (@Nö-1 x', 9, { start: 4, query: 'nö-1' }],
  ['Hi (@Nö-1 x', 6, { start: 4, query: 'n' }],
  ['Hi (@Nö-1 x', 10, null],
  ['mail@example', 12, null],
  ['@nora', 0, null],
])('finds the mention being typed in %j at %i', (text, caret, open) => {
  expect(mentionQueryAt(text, caret)).toEqual(open);
});

test.each([
  ['@no|ra wie', false, true],
  ['@no|ra wie', true, true],
  ['@nora| wie', false, true],
  ['@nora|', true, false],
  ['@no|r wie', false, false],
  ['@|Nora', true, true],
  ['@|', true, false],
])('the name at the caret in %j (just typed: %s) is complete: %s', (field, isTyped, complete) => {
  // Nothing before the bar is removed, so its index in the field is also the caret's index in the
  // text.
  const text = field.replace('|', '');
  const open = mentionQueryAt(text, field.indexOf('|'))!;
  expect(isComplete(text, open, isTyped, (handle) => handle === 'nora')).toBe(complete);
});

test('finding, splitting and removing mentions follow the same rule', () => {
  const text = '@Nora a@nora.de _@nora @nora-2 (@NORA) @mats @nora';
  expect(mentionedSlugs(text)).toEqual(['nora', 'nora-2', 'mats']);
  expect(removeMention(text, 'nora')).toBe('a@nora.de _@nora @nora-2 () @mats ');
  const parts = splitMentions(text).map((part) => (typeof part === 'string' ? part : part.text));
  expect(parts.join('')).toBe(text);
});

test.each([
  ['Hi @nora', 3],
  ['Hi @nora ', 3],
  ['Hi @nora  ', null],
  ['Hi @nora\n', null],
  ['Hi @norb ', null],
  ['a@nora', null],
])('finds the whole mention before the caret in %j', (text, start) => {
  expect(mentionBefore(text, text.length, (handle) => handle === 'nora')).toBe(start);
});

test('members come first, then handles that begin with the query, then names; agents win a shared handle', () => {
  const agent = (slug: string, name = slug) => ({ id: `a-${slug}`, slug, name }) as Agent;
  const human = (handle: string | null, name: string) => ({ user_id: `u-${name}`, handle, name }) as Human;
  const agents = [agent('zoe-2', 'Zoe'), agent('zoe', 'Zoe'), agent('mats', 'Äneas Mats'), agent('tom')];
  const humans = [human('TOM', 'Tom'), human('maria', 'Maria'), human(null, 'Marek'), human('x', 'Emma')];
  const found = (query: string) =>
    mentionCandidates(query, agents, humans, [{ type: 'user', id: 'u-Emma' }], 'de-DE').map((one) => one.id);
  // Emma's handle lacks the query, but she is a member and her name contains it. Marek has no
  // handle to mention.
  expect(found('ma')).toEqual(['u-Emma', 'a-mats', 'u-Maria']);
  expect(found('tom')).toEqual(['a-tom']);
  expect(found('zoe')).toEqual(['a-zoe', 'a-zoe-2']);
});
