/** A mascot's colours, all derived from the colour of its coat. */
export interface Coat {
  base: string;
  top: string;
  shade: string;
  light: string;
  ear: string;
  eye: string;
  /** Ring around the pupil. Only dark coats have one, since their eyes would be hard to see without it. */
  iris: string | null;
  line: string;
}

type Rgb = [number, number, number];

const parse = (hex: string): Rgb => [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16)) as Rgb;

function mix(from: string, to: string, part: number): string {
  const a = parse(from);
  const b = parse(to);
  const channel = (i: 0 | 1 | 2) => Math.round(a[i] + (b[i] - a[i]) * part);
  return `#${([0, 1, 2] as const).map((i) => channel(i).toString(16).padStart(2, '0')).join('')}`;
}

const brightness = (hex: string): number => {
  const [r, g, b] = parse(hex);
  return (r * 0.299 + g * 0.587 + b * 0.114) / 255;
};

export function coatOf(color: string): Coat {
  const dark = brightness(color) < 0.35;
  return {
    base: color,
    top: mix(color, '#fff0cf', dark ? 0.2 : 0.24),
    shade: dark ? mix(color, '#fff0cf', 0.16) : mix(color, '#4a1f33', 0.26),
    light: mix(color, '#fff8ea', dark ? 0.78 : 0.76),
    ear: mix(color, '#ff9d9d', 0.55),
    eye: dark ? '#1d1613' : mix(color, '#22130f', 0.88),
    iris: dark ? '#f4cf62' : null,
    line: dark ? mix(color, '#fff8ea', 0.6) : mix(color, '#2a1420', 0.72),
  };
}
