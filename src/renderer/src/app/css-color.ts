/** Any CSS colour as `#rrggbb`; alpha is dropped. Null where the page can't paint. */
function cssColorToHex(color: string): string | null {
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

/** The computed colour of a CSS variable, wherever it comes from. */
export function cssVarColor(name: string): string | null {
  const probe = document.createElement('span');
  probe.hidden = true;
  probe.style.position = 'absolute';
  probe.style.color = `var(${name})`;
  document.body.append(probe);
  const { color } = getComputedStyle(probe);
  probe.remove();
  return color ? cssColorToHex(color) : null;
}
