/*
 * Lists controls that are visible but whose press the desktop would take. The search runs inside
 * the page and tests five points of each control, so an empty result means that none of these
 * points is taken.
 */
import type { Page } from 'playwright-core';

const CONTROLS =
  'button, a[href], input, textarea, select, summary, [role=option], [role^=menuitem], [tabindex="0"]';

/** Returns visible controls whose clicks the system would take, either to move the window or for its own buttons. */
export const outOfReach = (page: Page): Promise<string[]> =>
  page.evaluate((controls) => {
    // The object is stored under a symbol, so it is found by its description. If it is absent,
    // reading `takesPress` throws.
    const standin = Object.getOwnPropertySymbols(window).find(
      ({ description }) => description === 'desktop-standin',
    );
    const { takesPress } = (
      window as unknown as Record<symbol, { takesPress(x: number, y: number): boolean }>
    )[standin!]!;
    const found: string[] = [];
    for (const control of document.querySelectorAll(controls)) {
      const { left, right, top, bottom } = control.getBoundingClientRect();
      // The centre and four points 3 px inside the corners. A control from x 10 to 50 is tested at
      // 13, 30 and 47.
      const points = [
        [(left + right) / 2, (top + bottom) / 2],
        [left + 3, top + 3],
        [right - 3, top + 3],
        [left + 3, bottom - 3],
        [right - 3, bottom - 3],
      ] as const;
      // A point that is covered by another element or lies outside the window doesn't count,
      // because `elementFromPoint` then returns something that the control doesn't contain.
      const taken = points.filter(
        ([x, y]) => control.contains(document.elementFromPoint(x, y)) && takesPress(x, y),
      );
      if (taken.length > 0) {
        const name = control.getAttribute('aria-label') ?? control.textContent?.trim().slice(0, 40);
        found.push(
          `${control.tagName} ${control.className} "${name}" at ${taken.map((p) => p.map(Math.round)).join(' ')}`,
        );
      }
    }
    return found;
  }, CONTROLS);
