import { paintedColor } from '../theme/painted-color';
import { csvBlob } from '../tools/csv';
import type { ChartData } from './data';

const COPIED = [
  'fill',
  'stroke',
  'stroke-width',
  'opacity',
  'fill-opacity',
  'font-family',
  'font-size',
  'font-weight',
];

/** Turns the drawing into an SVG file that contains the styles it has in the page. */
export function svgBlob(svg: SVGSVGElement): Blob {
  const copy = svg.cloneNode(true) as SVGSVGElement;
  const copies = copy.querySelectorAll('*');
  svg.querySelectorAll('*').forEach((element, i) => {
    const style = getComputedStyle(element);
    for (const name of COPIED) copies[i]?.setAttribute(name, style.getPropertyValue(name));
    copies[i]?.removeAttribute('class');
    copies[i]?.removeAttribute('style');
  });
  copy.setAttribute('xmlns', 'http://www.w3.org/2000/svg');
  return new Blob([new XMLSerializer().serializeToString(copy)], { type: 'image/svg+xml' });
}

/** Turns the drawing into a PNG file. Reads it before the first `await`, since the page may remove it after that. */
export async function pngBlob(svg: SVGSVGElement): Promise<Blob> {
  const url = URL.createObjectURL(svgBlob(svg));
  const { clientWidth, clientHeight } = svg;
  try {
    const image = new Image();
    image.src = url;
    await image.decode();
    const canvas = document.createElement('canvas');
    const scale = 2;
    canvas.width = clientWidth * scale;
    canvas.height = clientHeight * scale;
    const context = canvas.getContext('2d');
    if (!context) throw new Error('No drawing context');
    // Without a background, light text would be invisible on paper and in emails.
    context.fillStyle = paintedColor('var(--bw-bg)');
    context.fillRect(0, 0, canvas.width, canvas.height);
    context.drawImage(image, 0, 0, canvas.width, canvas.height);
    return await new Promise((resolve, reject) =>
      canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('The picture is empty')))),
    );
  } finally {
    URL.revokeObjectURL(url);
  }
}

export const dataBlob = ({ labels, series }: ChartData): Blob =>
  csvBlob([
    ['', ...series.map((each) => each.name)],
    ...labels.map((label, i) => [label, ...series.map((each) => each.values[i] ?? '')]),
  ]);
