import { translate } from '@/lib/texts/translate';

/** What systems call a picture that never had a name of its own. */
export const isDefaultImageName = (name: string): boolean =>
  name === '' || /^image\.(png|jpe?g|gif|webp|bmp|tiff?)$/i.test(name);

const two = (value: number) => String(value).padStart(2, '0');

function timeStamp(date: Date): string {
  const day = [date.getFullYear(), two(date.getMonth() + 1), two(date.getDate())].join('-');
  return `${day} ${[date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join('.')}`;
}

/** Ten pasted pictures would otherwise all be called `image.png`. */
export function uploadName(file: Pick<File, 'name' | 'type'>, now = new Date()): string {
  // macOS writes an "ü" as "u" and two dots, which no search for it finds.
  if (!isDefaultImageName(file.name)) return file.name.normalize();
  const subtype = file.type.split(';', 1)[0]?.split('/')[1] || 'png';
  const extension = subtype === 'jpeg' ? 'jpg' : subtype;
  return `${translate('attach.pastedName', { time: timeStamp(now) })}.${extension}`;
}
