import { getApi } from '@/store/state';
import { isLoadFailure, type LoadFailure, makeEmbeddedPage } from './embedded-page';
import { storePreviewShot } from './shots';

const GIVE_UP_MS = 15_000;
/** How long to wait before taking the picture, because pages go on rendering for a moment after they have loaded. */
const SETTLE_MS = 1_500;
const WIDTH = 640;
const QUALITY = 72;

const wait = (ms: number) => new Promise<void>((done) => setTimeout(done, ms));

const dataAddress = (bytes: Uint8Array<ArrayBuffer>): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(new Blob([bytes], { type: 'image/jpeg' }));
  });

async function takePicture(address: string): Promise<string> {
  const page = makeEmbeddedPage(address, true);
  page.className = 'preview-unseen';
  page.inert = true;
  const drawn = new Promise<string>((resolve, reject) => {
    page.addEventListener('did-fail-load', (event) => {
      const failure = event as LoadFailure;
      if (isLoadFailure(failure)) reject(new Error(failure.errorDescription));
    });
    page.addEventListener('did-finish-load', async () => {
      try {
        await wait(SETTLE_MS);
        const shot = await page.capturePage();
        resolve(await dataAddress(shot.resize({ width: WIDTH }).toJPEG(QUALITY)));
      } catch (failure) {
        reject(failure);
      }
    });
  });
  document.body.append(page);
  const timeout = wait(GIVE_UP_MS).then(() => Promise.reject(new Error('The page takes too long')));
  try {
    return await Promise.race([drawn, timeout]);
  } finally {
    page.remove();
  }
}

async function capture(previewId: string): Promise<string | null> {
  try {
    const data = await takePicture(await getApi()!.openPreview(previewId));
    storePreviewShot(previewId, data);
    return data;
  } catch {
    // The preview shows a placeholder until a later attempt to take its picture succeeds.
    return null;
  }
}

const running = new Map<string, Promise<string | null>>();
let last: Promise<unknown> = Promise.resolve();

/** Takes a picture of the page as it is now, or returns null if that fails. Only one page is loaded at a time. */
export function capturePreviewShot(previewId: string): Promise<string | null> {
  const known = running.get(previewId);
  if (known) return known;
  const shot = last.then(() => capture(previewId)).finally(() => running.delete(previewId));
  running.set(previewId, shot);
  last = shot;
  return shot;
}
