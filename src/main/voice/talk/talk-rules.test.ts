import type { TalkAgent } from '@shared/bolm-bridge';
import { describe, expect, test } from 'vitest';
import { catBounds, catHeight, droppedAt } from './cat/place';
import { cleanTalkSettings } from './clean-settings';
import { fallbackTarget, fixedTarget, readAgents, talkAgents } from './recipients';
import { readMs, spokenText } from './spoken-text';

describe('stored settings', () => {
  test('are the defaults of the platform if there are none', () => {
    expect(cleanTalkSettings(null, 'darwin')).toEqual({
      catVisible: true,
      place: 'notch',
      notes: { on: true, wait: true, done: true },
      stopKey: 'opt-cmd-period',
      key: 'right-option',
      answer: 'speak',
      edge: 'right',
      y: 0.5,
      target: 'auto',
    });
    expect(cleanTalkSettings(undefined, 'win32')).toMatchObject({
      place: 'corner',
      stopKey: 'ctrl-alt-period',
      key: 'right-ctrl',
    });
  });

  test.each([
    [{ catVisible: false }, { place: 'off', catVisible: false }],
    [
      { place: 'notch', catVisible: false },
      { place: 'top', catVisible: true },
    ],
    [
      { key: 'right-option', stopKey: 'off' },
      { key: 'right-ctrl', stopKey: 'off' },
    ],
    [{ y: 0 }, { y: 0.05 }],
    [{ y: '0.3' }, { y: 0.5 }],
    [{ target: 'a b' }, { target: 'auto' }],
    [{ target: 'x'.repeat(65) }, { target: 'auto' }],
    [{ notes: { on: false, wait: 'no' } }, { notes: { on: false, wait: true, done: true } }],
  ])('are corrected on Windows: %j', (stored, repaired) => {
    expect(cleanTalkSettings(stored, 'win32')).toMatchObject(repaired);
  });
});

describe('the recipient', () => {
  const list = (...changes: Partial<TalkAgent>[]) =>
    readAgents(changes.map((change, i) => ({ id: `a${i}`, name: `Agent ${i}`, ...change })));
  const ids = (agents: TalkAgent[]) => agents.map(({ id }) => id);

  test('can be the guide only until the setup is done, and is never an inactive agent', () => {
    const guide = { id: 'guide', guide: true };
    expect(ids(talkAgents(list({ active: false }, {}, guide)))).toEqual(['guide', 'a1']);
    expect(ids(talkAgents(list({ active: false }, {}, { ...guide, setup_done: true })))).toEqual(['a1']);
    expect(fixedTarget('a0', list({ active: false }, {}))).toBeNull();
    expect(fallbackTarget(list({}, {}, guide))?.id).toBe('guide');
    expect(fallbackTarget(list({}, {}))).toBeNull();
    expect(fallbackTarget(list({}))?.id).toBe('a0');
  });

  test('is read from a list in which invalid entries and values are dropped', () => {
    expect(readAgents([null, { id: '' }, { id: 'x', name: 7, guide: 'yes', voice: '' }])).toEqual([
      {
        id: 'x',
        name: '',
        icon: null,
        avatar_color: null,
        job: null,
        guide: false,
        setup_done: false,
        active: true,
        voice: null,
      },
    ]);
  });
});

describe('an answer that is read aloud', () => {
  const long = (end: number) => `${'a'.repeat(end)}. ${'b'.repeat(698 - end)}`;
  test.each([
    ['**Fertig.** Siehe [die Liste](https://x.example/a_b).', 'Fertig. Siehe die Liste.'],
    ['## Stand\n\n- eins\n* `zwei`\n\n```ts\nx\n```\n![Bild](a.png) snake_case', 'Stand eins zwei snakecase'],
    ['> Wann?\n4. Januar, *alle* Kolleg*innen, 3 * 49 €', 'Wann? 4. Januar, alle Kolleg*innen, 3 * 49 €'],
    ['| A | B |\n|---|:--:|\n| 1 | 2 |\n\n```ts\nconst a', 'A B 1 2'],
    [long(450), `${'a'.repeat(450)}.`],
    [long(250), `${long(250).slice(0, 600)} …`],
  ])('is plain text: %j', (content, text) => {
    expect(spokenText(content)).toBe(text);
  });

  test.each(['[', '[a](', '![', '\n'])('is prepared quickly even if it is full of %j', (mark) => {
    const start = process.cpuUsage();
    spokenText(mark.repeat(200_000));
    expect(process.cpuUsage(start).user / 1000).toBeLessThan(2000);
  });

  test('stays visible for a time that depends on its length', () => {
    expect(['', 'x'.repeat(100), 'x'.repeat(400)].map(readMs)).toEqual([6000, 8000, 20_000]);
  });
});

test('the cat stays within the work area, even with its list open', () => {
  const area = { x: 0, y: 25, width: 1000, height: 800 };
  expect([null, 1, 12].map(catHeight)).toEqual([132, 148, 440]);
  expect(catBounds(area, { edge: 'right', y: 0.05 }, 132)).toEqual({
    x: 660,
    y: 25,
    width: 340,
    height: 132,
  });
  expect(catBounds(area, { edge: 'left', y: 0.95 }, 440)).toMatchObject({ x: 0, y: 385 });
  expect([499, 500].map((x) => droppedAt(area, 359, x))).toEqual([
    { edge: 'left', y: 0.5 },
    { edge: 'right', y: 0.5 },
  ]);
});
