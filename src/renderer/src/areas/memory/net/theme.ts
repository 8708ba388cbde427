/*
 * Reads a set of colours and a font from the CSS custom properties of a host element, and resolves
 * a colour token against that set.
 */
import { paintedColor } from 'bolm-ui/theme/painted-color';
import type { ColorToken } from '../use-memory-graph';

export interface NetTheme {
  bg: string;
  text: string;
  text2: string;
  text3: string;
  accent: string;
  accentText: string;
  font: string;
}

export function readTheme(host: HTMLElement): NetTheme {
  // Nests the names from the right: '--bw-focus', '--bw-accent' become var(--bw-focus,
  // var(--bw-accent)). The empty start value leaves the last name without a fallback.
  const read = (...names: string[]) =>
    paintedColor(
      names.reduceRight((rest, name) => `var(${name}${rest && `, ${rest}`})`, ''),
      host,
    );
  return {
    bg: read('--bw-bg'),
    text: read('--bw-text'),
    text2: read('--bw-text-2'),
    text3: read('--bw-text-3'),
    accent: read('--bw-focus', '--bw-accent'),
    accentText: read('--bw-accent-text', '--bw-text'),
    font: getComputedStyle(host).getPropertyValue('--bw-font-body').trim() || "'Inter Variable', system-ui",
  };
}

export function tokenColor(theme: NetTheme, token: ColorToken, fallback: string): string {
  if (token === 'signal') return theme.accent;
  return token === 'muted' ? theme.text3 : token || fallback;
}
