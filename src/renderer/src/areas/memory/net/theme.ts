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

/** A canvas knows no variables and no `light-dark()`: a probe element turns them into plain colours. */
export function readTheme(host: HTMLElement): NetTheme {
  const probe = host.appendChild(document.createElement('span'));
  const read = (...names: string[]) => {
    probe.style.color = names.reduceRight((rest, name) => `var(${name}${rest && `, ${rest}`})`, '');
    return getComputedStyle(probe).color;
  };
  const theme = {
    bg: read('--bw-bg'),
    text: read('--bw-text'),
    text2: read('--bw-text-2'),
    text3: read('--bw-text-3'),
    accent: read('--bw-focus', '--bw-accent'),
    accentText: read('--bw-accent-text', '--bw-text'),
    font: getComputedStyle(host).getPropertyValue('--bw-font-body').trim() || "'Inter Variable', system-ui",
  };
  probe.remove();
  return theme;
}

export function tokenColor(theme: NetTheme, token: ColorToken, fallback: string): string {
  if (token === 'signal') return theme.accent;
  return token === 'muted' ? theme.text3 : token || fallback;
}
