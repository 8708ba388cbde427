import { translate } from '@/lib/texts/translate';

const LOGO_SIZE = 256;
const LOGO_MAX_BYTES = 8 * 1024 * 1024;
export const LOGO_FILE_TYPES = 'image/png,image/jpeg,image/webp,image/gif,image/svg+xml';

const unreadable = () => new Error(translate('orgNew.logoType'));

function readAsDataUrl(file: File): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(unreadable());
    reader.readAsDataURL(file);
  });
}

function decode(url: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image();
    image.onload = () => resolve(image);
    image.onerror = () => reject(unreadable());
    image.src = url;
  });
}

/** Crops a picture to a centred square and returns it as a small data URL, the form in which logos are stored. */
export async function resizeLogo(file: File): Promise<string> {
  if (!file.type.startsWith('image/')) throw unreadable();
  if (file.size > LOGO_MAX_BYTES) throw new Error(translate('orgNew.logoSize'));
  const image = await decode(await readAsDataUrl(file));
  const side = Math.min(image.naturalWidth, image.naturalHeight);
  const canvas = document.createElement('canvas');
  canvas.width = LOGO_SIZE;
  canvas.height = LOGO_SIZE;
  const context = canvas.getContext('2d');
  if (!context || side === 0) throw unreadable();
  context.imageSmoothingQuality = 'high';
  const left = (image.naturalWidth - side) / 2;
  const top = (image.naturalHeight - side) / 2;
  context.drawImage(image, left, top, side, side, 0, 0, LOGO_SIZE, LOGO_SIZE);
  // If the browser can't write WebP, the canvas returns another format instead of failing.
  const webp = canvas.toDataURL('image/webp', 0.86);
  return webp.startsWith('data:image/webp') ? webp : canvas.toDataURL('image/png');
}
