// @vitest-environment happy-dom
import { afterEach, describe, expect, test } from 'vitest';
import {
  agentStateLabel,
  currentLang,
  hasText,
  lookupText,
  runtimeRunsLabel,
  setLanguage,
  translate,
} from './translate';

// The language is state of the module, so a test that switches to English would otherwise affect
// the next one.
afterEach(() => setLanguage('de'));

test.each([
  ['en-GB', 'en'],
  ['EN', 'en'],
  ['de-CH', 'de'],
  ['fr-FR', 'de'],
  ['', 'de'],
  [undefined, 'de'],
])('the locale %j selects the language %s', (locale, lang) => {
  setLanguage(locale);
  expect([currentLang(), document.documentElement.lang]).toEqual([lang, lang]);
});

describe('on Windows', () => {
  test.each([
    ['de', 'os.title', 'Darf meinen Computer bedienen'],
    ['en', 'os.title', 'May use my computer'],
    ['en', 'notify.system', 'Windows'],
    ['en', 'close', 'Close'],
  ] as const)('in the language %s, the text %s is %j', (lang, key, text) => {
    setLanguage(lang);
    expect(lookupText(key, undefined, true)).toBe(text);
  });
});

test('placeholders are filled once, with the literal values of own properties', () => {
  // `{b}` comes out twice for different reasons: the first is part of the value for `a` and isn't
  // filled again, the second has no value. `$&` and `$1` would change if the value were used as a
  // replacement pattern.
  expect(translate('nav.pair', { a: '{b} $& $1' })).toBe('{b} $& $1 und {b}');
  expect(translate('chat.replies')).toBe('{n} Antworten');
  expect(translate('chat.replies', { n: 1234 })).toBe('1234 Antworten');
  // Here `n` is inherited from the prototype, so the placeholder stays.
  expect(translate('chat.replies', Object.create({ n: 3 }))).toBe('{n} Antworten');
});

test('plain texts contain no marks of navigation paths', () => {
  expect(lookupText('settings.codexRequirement')).toContain('[[Einstellungen → Sicherheit]]');
  expect(translate('settings.codexRequirement')).toContain('unter Einstellungen → Sicherheit die');
});

test('a value of the service that has no text gets a fallback label', () => {
  // `toString` exists on every plain object, so it would pass as a key if `textIn` didn't check
  // for own properties.
  expect(['state.idle', 'state.paused', 'toString'].map(hasText)).toEqual([true, false, false]);
  expect(agentStateLabel('paused')).toBe('state.paused');
  setLanguage('en');
  expect(runtimeRunsLabel('')).toBe('Runs on Zavi');
});

// For 1, the key's final N is replaced by 1, or a 1 is appended: `cron.everyN` leads to
// `cron.every1` and `watch.waiting` to `watch.waiting1`. 0 and 2 use the text of the key itself.
test.each([
  ['watch.waiting', ['0 warten', '1 wartet', '2 warten'], ['0 waiting', '1 waiting', '2 waiting']],
  ['ars.members', ['0 Mitglieder', '1 Mitglied', '2 Mitglieder'], ['0 members', '1 member', '2 members']],
  [
    'cron.everyN',
    ['Alle 0 Min', 'Jede Minute', 'Alle 2 Min'],
    ['Every 0 min', 'Every minute', 'Every 2 min'],
  ],
  ['ar.moreN', ['+ 0 weitere', '+ 1 weiteres', '+ 2 weitere'], ['+ 0 more', '+ 1 more', '+ 2 more']],
  ['ac.act.stepsN', ['0 Schritte', '1 Schritt', '2 Schritte'], ['0 steps', '1 step', '2 steps']],
] as const)('the text %s has the right form for 0, 1 and 2', (key, german, english) => {
  // The German half relies on the language that is set at the start and restored after each test.
  expect(german).toEqual([0, 1, 2].map((n) => translate(key, { n })));
  setLanguage('en');
  expect(english).toEqual([0, 1, 2].map((n) => translate(key, { n })));
});
