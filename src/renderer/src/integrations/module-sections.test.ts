// @vitest-environment happy-dom
import { beforeEach, expect, it } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { module } from '@/modules/testing';
import { categoryGroups, moduleSections } from './module-sections';
import '@/ui/texts';

// Category groups are ordered by their translated labels, so the language is fixed to keep the
// expected order stable.
beforeEach(() => setLanguage('en'));
const names = (modules: { module_name: string }[]) => modules.map((each) => each.module_name);

/**
 * The names are deliberately not in alphabetical order, so the expected order can only come from
 * sorting. 'ant' is retired but connected while 'old' is just retired, which covers both sides of
 * the filter for retired modules.
 */
const list = [
  module('zoo', { status: 'connected', connected: true }),
  module('ant', { status: 'connected', connected: true, retired: { message: 'gone' } }),
  module('yak', { status: 'error', connected: true }),
  module('old', { retired: { message: 'gone' } }),
  module('bee', { description: 'Buzzes', category: 'mail' }),
  module('cow', { status: 'not_activated', description: 'Buzzes rarely' }),
];

// A search of two spaces counts as no search. That is why 'cow' is missing from foundNotAllowed
// here, although it isn't filtered out of the visible modules.
it('lists failing modules first, and leaves out retired ones that aren’t connected', () => {
  const sections = moduleSections(list, '  ');
  expect(names(sections.connected)).toEqual(['yak', 'ant', 'zoo']);
  expect(names(sections.foundDiscover)).toEqual(['bee']);
  expect(sections.foundNotAllowed).toEqual([]);
  expect(names(sections.visible)).not.toContain('old');
});

// In 'MAIL buzz' one word matches the category of 'bee' and the other its description, regardless
// of case. 'cow' has only the second, so it drops out.
it('finds modules that match all words, even those that the organisation doesn’t allow', () => {
  expect(names(moduleSections(list, 'buzzes').foundNotAllowed)).toEqual(['cow']);
  const both = moduleSections(list, 'MAIL buzz');
  expect([names(both.foundDiscover), names(both.foundNotAllowed)]).toEqual([['bee'], []]);
});

/**
 * Deals the categories out in turn. For ten modules and four categories, indexes 0, 4 and 8 get
 * the first one, and 3 and 7 the last.
 */
const many = (n: number, ...categories: (string | null)[]) =>
  Array.from({ length: n }, (_, i) => module(`m${i}`, { category: categories[i % categories.length] }));

// The first case has enough categories but one module too few, the second enough modules but a
// single category. In the third, three 'other' and two null modules together make the group of 5.
it('groups ten or more modules by category, with “other” last', () => {
  expect(categoryGroups(many(9, 'mail', 'chat', 'code'))).toBeNull();
  expect(categoryGroups(many(10, 'mail'))).toBeNull();
  const groups = categoryGroups(many(10, 'other', 'shipping', null, 'code'))!;
  expect(groups.map(({ category, modules }) => [category, modules.length])).toEqual([
    ['code', 2],
    ['shipping', 3],
    ['other', 5],
  ]);
});
