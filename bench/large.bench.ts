/*
 * Runs the same actions in a large and a small account and compares the work they cause on the
 * page's main thread. Each account has its own service and application, and both stay open
 * throughout. A `Row` splits an action into `ready`, which isn't measured, and `act`, which
 * `workOf` measures; `compare` alternates the accounts. The order matters: scrolling is measured
 * before and after the work areas have been visited, and the last measurement relies on the view
 * that the one before leaves open.
 */
import type { Page } from 'playwright-core';
import { startService } from 'service-standin/service';
import { startApp } from '../e2e/app';
import { openChannel, signInWith } from '../e2e/person';
import { buildIfNeeded } from '../scripts/build-if-needed';
import { compare } from './compare';
import { growLarge } from './large-account';
import { measureLoad } from './page-load';

const TURNS = 60;
const ROUNDS = 3;

/**
 * The first callback runs before its frame is drawn. The second one comes a frame later, when the
 * layout and painting of the first have had their turn.
 */
const nextFrames = (page: Page) =>
  page.evaluate(() => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))));

/** Returns the processor time that an action takes on the page's main thread. Other programs don't affect it. */
async function workOf(page: Page, act: () => Promise<unknown>): Promise<number> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const spent = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    // `TaskDuration` is a running total in seconds. Only the difference between two readings tells
    // what an action took.
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
  };
  const before = await spent();
  await act();
  // Without this wait, the drawing that the action causes could fall after the second reading.
  await nextFrames(page);
  const after = await spent();
  await session.detach();
  return after - before;
}

/**
 * Going back to a channel first makes each round open its work area anew.
 */
const leave = (page: Page) => openChannel(page, 'lager');
const openArea = (page: Page, name: string) =>
  page.locator('.side-top').getByRole('button', { name }).click();

async function scroll(page: Page): Promise<void> {
  const box = (await page.locator('main [data-scroll-box]').boundingBox())!;
  // Wheel events go to whatever is below the pointer, so it must be over the list.
  await page.mouse.move(box.x + box.width / 2, box.y + box.height / 2);
  for (let turn = 0; turn < TURNS; turn += 1) {
    // Thirty turns up and thirty down, 9000 px each way if the list is long enough.
    await page.mouse.wheel(0, turn < TURNS / 2 ? -300 : 300);
    await nextFrames(page);
  }
}

async function openMemory(page: Page, view: 'Netz' | 'Liste'): Promise<void> {
  await openArea(page, 'Gedächtnis');
  // The wait depends on the view: a selected hub shows that the net is there, a row shows the
  // list.
  await page.locator('.mem-view').getByText(view, { exact: true }).click();
  await page
    .locator(view === 'Netz' ? '.mem-hub[data-selected]' : '.mem-view .ar-row')
    .first()
    .waitFor();
}

async function openMerge(page: Page): Promise<void> {
  await page.getByRole('menuitem', { name: 'Zusammenlegen' }).click();
  await page.getByRole('option').first().waitFor();
}

/** Opens the work areas once, because the first visit loads code and data that stay in the page. */
async function visitAreas(page: Page): Promise<void> {
  for (const name of ['Threads', 'Dateien', 'Board']) {
    await openArea(page, name);
    await page.locator('.ar-view [data-row]').first().waitFor();
  }
  await openMemory(page, 'Netz');
}

interface Row {
  name: string;
  ready: (page: Page) => Promise<unknown>;
  act: (page: Page) => Promise<unknown>;
}

/**
 * Kept apart from `rows` because it has to run before `visitAreas`. The first of the `rows`
 * repeats it afterwards.
 */
const inChannel: Row = { name: 'scrolling a channel', ready: leave, act: scroll };
const rows: Row[] = [
  { ...inChannel, name: 'the same, once work areas have been open' },
  {
    name: 'memory: a key in the search of the net',
    ready: async (page) => {
      await leave(page);
      await openMemory(page, 'Netz');
      await page.locator('.mem-view').getByRole('textbox').focus();
    },
    // The key goes to the search field that `ready` has focused.
    act: (page) => page.keyboard.press('e'),
  },
  {
    name: 'memory: from the net to the list',
    ready: async (page) => {
      await leave(page);
      await openMemory(page, 'Netz');
    },
    act: (page) => openMemory(page, 'Liste'),
  },
  {
    name: 'memory: opening an entry in the list',
    ready: async (page) => {
      await leave(page);
      await openMemory(page, 'Liste');
    },
    act: async (page) => {
      await page.locator('.mem-view .ar-row').first().click();
      await page.locator('.ar-panel .mem-content').waitFor();
    },
  },
  {
    name: 'board: choosing a card to merge with',
    ready: async (page) => {
      await leave(page);
      await openArea(page, 'Board');
      // The right click opens the context menu, in which `openMerge` then finds its entry.
      await page.getByRole('button', { name: 'Karte öffnen: Neue Bohrschablone' }).click({ button: 'right' });
    },
    act: openMerge,
  },
];

async function enter(isLarge: boolean) {
  const service = await startService({ port: 0, pace: 0.05 });
  if (isLarge) growLarge(service);
  const app = await startApp({ service });
  const page = await app.page();
  // Sign in with the form, because what it leaves in memory can affect the measured times.
  await signInWith(page);
  await page.locator('.sidebar').waitFor();
  return {
    page,
    // The service was started here and not by `startApp`, so it is closed here too, after the
    // application that uses it.
    close: async () => {
      await app.close();
      await service.close();
    },
  };
}

/** Compares an account that has three years of data with the demo account, which is as small as most accounts. */
export default async function benchLarge(): Promise<void> {
  buildIfNeeded();
  const large = await enter(true);
  const small = await enter(false);
  const beside = (name: string, measure: (page: Page) => Promise<number>) =>
    compare({
      name,
      ours: () => measure(large.page),
      peer: () => measure(small.page),
      ourName: 'large account',
      peerName: 'small one',
      rounds: ROUNDS,
    });
  const compareRow = ({ name, ready, act }: Row) =>
    beside(name, async (page) => {
      await ready(page);
      const work = await workOf(page, () => act(page));
      // Closes a menu or dialog that the action has left open, outside the measured time.
      await page.keyboard.press('Escape');
      return work;
    });
  try {
    await compareRow(inChannel);
    for (const { page } of [large, small]) await visitAreas(page);
    for (const row of rows) await compareRow(row);
    // Measured by the clock, so that time spent waiting counts as well, and not only the work of
    // the main thread.
    await beside('memory: until the net shows, on the clock', async (page) => {
      await leave(page);
      const start = performance.now();
      await openMemory(page, 'Netz');
      return performance.now() - start;
    });
    // Needs no preparation, because the measurement before leaves both pages on the net.
    await beside(
      'memory: the net while nobody touches it, each second',
      async (page) => (await measureLoad(page, 2)).work,
    );
  } finally {
    await large.close();
    await small.close();
  }
}
