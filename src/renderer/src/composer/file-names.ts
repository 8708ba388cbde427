import { translate } from '@/lib/texts/translate';

/** Returns whether a name is one that systems give to pictures without a name. */
export const isDefaultImageName = (name: string): boolean =>
  name === '' || /^image\.(png|jpe?g|gif|webp|bmp|tiff?)$/i.test(name);

const two = (value: number) => String(value).padStart(2, '0');

function timeStamp(date: Date): string {
  const day = [date.getFullYear(), two(date.getMonth() + 1), two(date.getDate())].join('-');
  return `${day} ${[date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join('.')}`;
}

/** Names a pasted picture after the time, since otherwise all of them would be called `image.png`. */
export function uploadName(file: Pick<File, 'name' | 'type'>, now = new Date()): string {
  // macOS writes "ü" as "u" with a combining character, which a search for "ü" doesn't find.
  if (!isDefaultImageName(file.name)) return file.name.normalize();
  const subtype = file.type.split(';', 1)[0]?.split('/')[1] || 'png';
  const extension = subtype === 'jpeg' ? 'jpg' : subtype;
  return `${translate('attach.pastedName', { time: timeStamp(now) })}.${extension}`;
}
