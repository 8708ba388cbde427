/**
 * Resolves a colour of the style sheets, such as `var(--bw-bg)`. Canvases, other documents and the system know neither
 * the page's variables nor `light-dark()`.
 */
export function paintedColor(color: string, host: HTMLElement = document.body): string {
  const probe = document.createElement('span');
  probe.hidden = true;
  probe.style.color = color;
  host.append(probe);
  const painted = getComputedStyle(probe).color;
  probe.remove();
  return painted;
}

/** Converts any CSS colour to `#rrggbb`, without its alpha. Returns null if the page has no canvas. */
function hexOf(color: string): string | null {
  const canvas = document.createElement('canvas');
  canvas.width = 1;
  canvas.height = 1;
  try {
    const context = canvas.getContext('2d', { willReadFrequently: true });
    if (!context) return null;
    context.fillStyle = '#000';
    context.fillStyle = color;
    context.fillRect(0, 0, 1, 1);
    const bytes = context.getImageData(0, 0, 1, 1).data.slice(0, 3);
    return `#${[...bytes].map((byte) => byte.toString(16).padStart(2, '0')).join('')}`;
  } catch {
    return null;
  }
}

/** Resolves a colour of the style sheets to `#rrggbb`. */
export function paintedHex(color: string): string | null {
  const painted = paintedColor(color);
  return painted ? hexOf(painted) : null;
}
