/*
 * Turns what Playwright reports about a page's console and uncaught errors into calls to `tell`,
 * which carry the details both in an event object and as separate arguments.
 */
import type { Page } from 'playwright-core';
import { hostEvent } from './face';

const LEVELS = ['debug', 'info', 'warning', 'error'] as const;
type Line = [event: object, level: number, message: string, line: number, source: string];

/** Reports a page's console messages and uncaught errors with the arguments of Electron's `console-message` event. */
export function hearConsole(page: Page, tell: (...line: Line) => void): void {
  const say = (level: (typeof LEVELS)[number], message: string, lineNumber: number, sourceId: string) =>
    tell(
      hostEvent({ level, message, lineNumber, sourceId }),
      LEVELS.indexOf(level),
      message,
      lineNumber,
      sourceId,
    );
  page.on('console', (message) => {
    // Types without a level of that name, such as `log`, count as `info`, so `tell` gets the
    // number 1.
    const level = LEVELS.find((name) => name === message.type()) ?? 'info';
    const { url, lineNumber } = message.location();
    say(level, message.text(), lineNumber, url);
  });
  page.on('pageerror', (error) => say('error', `Uncaught ${error.stack ?? error}`, 0, page.url()));
}
