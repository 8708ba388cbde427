/*
 * Tests windows, messages, navigation and pictures against a running Chromium. One hidden window
 * is opened before the tests and shared by most of them: `host` is its application side and `page`
 * is the same page as Playwright sees it. Because of this sharing, the navigation test removes its
 * listener and the `window.open` test closes its child before it ends. The last test opens a
 * window and an HTTP server of its own.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { fileURLToPath } from 'node:url';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BrowserWindow } from './browser-window';
import { closeChromium } from './chromium';
import { control, pageOf } from './control';
import { ipcMain } from './ipc-main';
import { NativeImage } from './native-image';

/**
 * Resolves against this module, so the tests don't depend on the folder they are started in.
 */
const fixture = (name: string) => fileURLToPath(new URL(`../fixtures/${name}`, import.meta.url));

/**
 * Describes the object that the tests call inside the page. The function that `onNews` returns
 * ends the subscription.
 */
interface Bridge {
  echo(...values: unknown[]): Promise<unknown>;
  tell(value: unknown): void;
  onNews(callback: (value: unknown) => void): () => void;
}
declare const bridge: Bridge;

let host: BrowserWindow;
let page: Page;
beforeAll(async () => {
  // The arguments return as one array, which is why the page can destructure the answer in the
  // order it sent the values.
  ipcMain.handle('echo', (_event, ...values) => values);
  ipcMain.handle('fail', () => Promise.reject(new TypeError('no')));
  host = new BrowserWindow({ show: false, webPreferences: { preload: fixture('bridge.cjs') } });
  await host.loadFile(fixture('page.html'));
  page = await pageOf(host.id);
});
afterAll(closeChromium);

test("the bridge exists before the page's scripts run, and the page knows that it is hidden", async () => {
  // The expression is a string because these globals exist only in the page, where TypeScript
  // doesn't know them.
  expect(await page.evaluate('[hadBridge, seenAtStart]')).toEqual([true, 'hidden']);
});

test('values of all kinds reach the application process and return unchanged', async () => {
  // The checks run inside the page and return plain strings, numbers and booleans. Otherwise
  // Playwright's own transfer of the result could hide or cause a difference.
  const kinds = await page.evaluate(async () => {
    const bytes = new Uint8Array([0, 1, 128, 255]);
    // JSON would lose or reject these: undefined, NaN, negative zero, a bigint and, with the next
    // line, an object that contains itself.
    const circle: Record<string, unknown> = { deep: { list: [undefined, null, Number.NaN, -0, 10n] } };
    circle.self = circle;
    // The second value is a view that starts at offset 2 of the first one's buffer. It has to
    // arrive as 128 and 255, not as the whole buffer.
    const sent = [
      bytes,
      bytes.subarray(2),
      new Float32Array([1.5]),
      new Date(5),
      new Map([[1, new Set(['a'])]]),
      circle,
    ];
    const [same, part, floats, date, map, back] = (await bridge.echo(...sent)) as [
      Uint8Array,
      Uint8Array,
      Float32Array,
      Date,
      Map<number, Set<string>>,
      { self: unknown; deep: { list: unknown[] } },
    ];
    // Negative zero needs `Object.is`, because `String(-0)` is '0'.
    return [
      [...same].join(),
      [...part].join(),
      floats.constructor.name + floats[0],
      date.getTime(),
      map.get(1)?.has('a'),
      back.self === back,
      back.deep.list.map((item) => (Object.is(item, -0) ? '-0' : String(item))).join(),
    ];
  });
  expect(kinds).toEqual([
    '0,1,128,255',
    '128,255',
    'Float32Array1.5',
    5,
    true,
    true,
    'undefined,null,NaN,-0,10',
  ]);
});

test('messages reach the page in order, and functions cannot be sent', async () => {
  // Not awaited yet: the promise settles after twenty messages, and those are sent further down.
  // Awaiting it here would block the test for good.
  const received = page.evaluate(
    () =>
      new Promise<string[]>((done) => {
        const heard: string[] = [];
        const end = bridge.onNews((value) => {
          heard.push(new TextDecoder().decode(value as Uint8Array));
          if (heard.length < 20) return;
          end();
          done(heard);
        });
        // Tells the application that the subscription exists. Messages sent before that could be
        // missed.
        bridge.tell('listening');
      }),
  );
  await new Promise<void>((done) => ipcMain.once('tell', () => done()));
  const words = Array.from({ length: 20 }, (_, index) => `Nachricht ${index}`);
  for (const word of words) host.webContents.send('news', Buffer.from(word));
  expect(await received).toEqual(words);
  // Functions can't be cloned, and the error has to come from `send` itself, not later from the
  // page.
  expect(() => host.webContents.send('news', () => {})).toThrow('could not be cloned');
});

test('the application can prevent a page from navigating to another address', async () => {
  const asked: string[] = [];
  // Kept in a constant, because `off` needs the same function that `on` received.
  const stop = (event: { preventDefault(): void }, url: string) => {
    asked.push(url);
    event.preventDefault();
  };
  host.webContents.on('will-navigate', stop);
  await page.locator('#away').click();
  // Polls, because the click may finish before the event has reached the listener.
  await expect.poll(() => asked).toEqual(['https://example.invalid/']);
  host.webContents.off('will-navigate', stop);
  expect(page.url()).toMatch(/page\.html$/);
});

test("window.open returns a window with the opener's bridge, or null if the application refuses", async () => {
  // The first call below passes no frame name and is refused, so `window.open` returns null. The
  // second one is named 'child' and is allowed.
  host.webContents.setWindowOpenHandler(({ frameName }) =>
    frameName === 'child'
      ? { action: 'allow', overrideBrowserWindowOptions: { width: 300 } }
      : { action: 'deny' },
  );
  expect(await page.evaluate(() => window.open('https://example.invalid/') === null)).toBe(true);
  // Listens before the window is opened, so the event can't pass unnoticed.
  const created = new Promise<BrowserWindow>((done) =>
    host.webContents.once('did-create-window', (child) => done(child as unknown as BrowserWindow)),
  );
  await page.evaluate((url) => void window.open(url, 'child', 'width=200,height=150'), page.url());
  const child = await created;
  const childPage = await pageOf(child.id);
  // Evaluating before the child has reached its address could ask a document that is about to be
  // replaced.
  await childPage.waitForURL(page.url());
  // The width of 300 comes from the handler's override, which wins over the 200 in the feature
  // string. The height of 150 has no override and stays.
  expect(await childPage.evaluate('[hadBridge, opener !== null, innerWidth, innerHeight]')).toEqual([
    true,
    true,
    300,
    150,
  ]);
  const closed = new Promise((done) => child.once('closed', done));
  child.close();
  await closed;
  expect(control.windows().map(({ id }) => id)).toEqual([host.id]);
});

test('a browser can read a cropped and scaled screenshot that was saved as JPEG', async () => {
  await page.evaluate(() => document.documentElement.style.setProperty('background', 'rgb(200, 40, 90)'));
  // The colour check below needs this area to show nothing but the page's background.
  const picture = (await host.capturePage({
    x: 300,
    y: 300,
    width: 120,
    height: 60,
  })) as unknown as NativeImage;
  // The height follows from the width: 60 * 61 / 120 = 30.5, which rounds to 31. Building a new
  // image from the JPEG bytes also tests that their size can be read.
  const jpeg = new NativeImage((picture.resize({ width: 61 }) as unknown as NativeImage).toJPEG(80));
  expect(jpeg.getSize()).toEqual({ width: 61, height: 31 });
  const other = await page.context().newPage();
  const [width, red, green, blue] = await other.evaluate(async (url) => {
    const image = await createImageBitmap(await (await fetch(url)).blob());
    const paper = new OffscreenCanvas(image.width, image.height).getContext('2d');
    paper?.drawImage(image, 0, 0);
    // Column 60 and row 30 are the last ones of a picture of 61 by 31, so this also notices an
    // edge left unfilled by the odd size.
    return [image.width, ...(paper?.getImageData(60, 30, 1, 1).data ?? [])];
  }, jpeg.toDataURL());
  await other.close();
  expect(width).toBe(61);
  // JPEG is lossy, so the three channels together may differ by up to 7.
  expect(Math.abs((red ?? 0) - 200) + Math.abs((green ?? 0) - 40) + Math.abs((blue ?? 0) - 90)).toBeLessThan(
    8,
  );
});

test('an embedded view loads its page and can be captured, unless the application refuses it', async () => {
  const server = createServer((_request, response) => {
    response.setHeader('content-type', 'text/html').end('<body style="background: rgb(0, 200, 0)">');
  }).listen(0, '127.0.0.1');
  await new Promise((done) => server.once('listening', done));
  // The server listens on port 0, which lets the system choose a free one. The number is therefore
  // known only after `listening`.
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;
  const owner = new BrowserWindow({ webPreferences: { webviewTag: true } });
  owner.webContents.on('will-attach-webview', (event, _preferences, { src }) => {
    // Any other address is refused. The element then removes itself, which the helper below
    // reports as null.
    if (src !== address) event.preventDefault();
  });
  await owner.loadURL('data:text/html,<body>');
  const ownerPage = await pageOf(owner.id);
  const attach = (src: string) =>
    ownerPage.evaluate(async (wanted) => {
      const view = document.createElement('webview') as unknown as Electron.WebviewTag;
      view.style.cssText = 'width: 80px; height: 40px';
      view.setAttribute('src', wanted);
      document.body.append(view);
      // Settles in both cases: the page finished loading, or the element was taken out of the
      // body. Waiting for the load alone would hang on a refusal.
      await new Promise<void>((done) => {
        view.addEventListener('did-finish-load', () => done());
        new MutationObserver(() => view.isConnected || done()).observe(document.body, { childList: true });
      });
      if (!view.isConnected) return null;
      const picture = (await view.capturePage()).resize({ width: 40 });
      return [view.getURL(), picture.getSize(), picture.toJPEG(72).length > 100];
    }, src);
  expect(await attach(address)).toEqual([address, { width: 40, height: 20 }, true]);
  expect(await attach('http://127.0.0.1:1/')).toBeNull();
  server.close();
  owner.destroy();
});
