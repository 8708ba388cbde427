import type { Page } from 'playwright-core';

export interface PageLoad {
  /** The number of frames per second to which the page's main thread contributed. */
  frames: number;
  /** The processor time of the page's main thread, in ms per second. */
  work: number;
}

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** The processor time in microseconds. Other programs don't affect it. */
  tdur?: number;
  args: { name?: string; data?: { frames?: { url: string; processId: number }[] } };
}

/** Measures a page with the browser's own trace, because measuring code inside the page would add to its work. */
export async function measureLoad(page: Page, seconds: number): Promise<PageLoad> {
  await page.bringToFront();
  const session = await page.context().newCDPSession(page);
  const events: TraceEvent[] = [];
  session.on('Tracing.dataCollected', ({ value }) => events.push(...(value as unknown as TraceEvent[])));
  await session.send('Tracing.start', {
    transferMode: 'ReportEvents',
    traceConfig: { includedCategories: ['devtools.timeline', 'disabled-by-default-devtools.timeline'] },
  });
  await new Promise((done) => setTimeout(done, seconds * 1000));
  const complete = new Promise<void>((done) => session.once('Tracing.tracingComplete', () => done()));
  await session.send('Tracing.end');
  await complete;
  await session.detach();

  const shown = events
    .find(({ name }) => name === 'TracingStartedInBrowser')
    ?.args.data?.frames?.find(({ url }) => url === page.url());
  const main = events.find(
    ({ name, pid, args }) =>
      name === 'thread_name' && args.name === 'CrRendererMain' && pid === shown?.processId,
  );
  if (!main) throw new Error('The browser told nothing of the page');
  const own = events.filter(({ pid, tid }) => pid === main.pid && tid === main.tid);
  const tasks = own.filter(({ name }) => name === 'RunTask');
  return {
    frames: own.filter(({ name }) => name === 'Commit').length / seconds,
    work: tasks.reduce((sum, { tdur = 0 }) => sum + tdur, 0) / 1000 / seconds,
  };
}
