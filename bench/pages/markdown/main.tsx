/*
 * Compares the time that the app's Markdown component and two libraries take to render sample
 * texts. Whole messages are drawn once with new text or twice with the same text, and are compared
 * with react-markdown. A growing answer, drawn again after each piece, is compared with
 * Streamdown. Every run mounts its own root and removes it after the clock has stopped, so that
 * cleaning up isn't measured.
 */
import type { ReactElement } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import ReactMarkdown from 'react-markdown';
import remarkGfm from 'remark-gfm';
import { Streamdown } from 'streamdown';
import { Markdown } from '@/rich-text/markdown';
import { SAMPLES } from '@/rich-text/testing/samples';

const MESSAGES = 200;
const ANSWER = 9_600;
const STEPS = 200;

/**
 * Shared by all renders, like the plugins below, so that an unchanged text doesn't get a new
 * object as a property.
 */
const nobody = new Map<string, never>();
const plugins = [remarkGfm];

type Draw = (text: string, key: number) => ReactElement;

const ours: Draw = (text, key) => <Markdown key={key} text={text} agentsBySlug={nobody} />;
const peers = {
  'react-markdown': (text, key) => (
    <ReactMarkdown key={key} remarkPlugins={plugins}>
      {text}
    </ReactMarkdown>
  ),
  streamdown: (text, key) => <Streamdown key={key}>{text}</Streamdown>,
} satisfies Record<string, Draw>;

/** Returns sample messages. A number on every line makes each block unique, so that no cache speeds up rendering. */
const messages = (round: number) =>
  Array.from({ length: MESSAGES }, (_, n) =>
    (SAMPLES[n % SAMPLES.length] ?? '').replace(/^(?!```)(.*?\p{L}{3,})/gmu, `$1${round}x${n}`),
  );

function timeDrawing(texts: string[], draw: Draw): number {
  const place = document.body.appendChild(document.createElement('main'));
  const root = createRoot(place);
  const start = performance.now();
  flushSync(() => root.render(texts.map(draw)));
  const time = performance.now() - start;
  flushSync(() => root.unmount());
  place.remove();
  return time;
}

/**
 * Imitates an answer that arrives in pieces. The key is 0 in every step, so React updates the same
 * component instead of mounting a new one, and a component can reuse its earlier work.
 */
function timeGrowing(round: number, draw: Draw): number {
  const place = document.body.appendChild(document.createElement('main'));
  const root = createRoot(place);
  const answer = messages(round).join('\n\n').slice(0, ANSWER);
  const start = performance.now();
  for (let step = 1; step <= STEPS; step += 1) {
    // Each step adds 9,600 / 200 = 48 characters, so the first one draws 48 and the last one the
    // whole answer.
    flushSync(() => root.render(draw(answer.slice(0, (ANSWER / STEPS) * step), 0)));
  }
  const time = performance.now() - start;
  flushSync(() => root.unmount());
  place.remove();
  return time;
}

const bench = {
  first: (side: 'ours' | 'peer', round: number) =>
    timeDrawing(messages(round), side === 'ours' ? ours : peers['react-markdown']),
  again: (side: 'ours' | 'peer') => {
    const draw = side === 'ours' ? ours : peers['react-markdown'];
    // This run isn't counted. It fills whatever caches the component keeps by text, and the second
    // run draws the same texts.
    timeDrawing(messages(0), draw);
    return timeDrawing(messages(0), draw);
  },
  growing: (side: 'ours' | 'peer', round: number) =>
    timeGrowing(round, side === 'ours' ? ours : peers.streamdown),
};

export type MarkdownBench = typeof bench;

Object.assign(window, { markdown: bench });
