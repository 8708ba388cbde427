/*
 * Builds the page's share of the Windows title bar: a strip and a menu button appended to the
 * body, plus a sender that reports two painted theme colours over the bridge. The colours go out
 * once during setup, then again one frame after the root element's theme attributes or the system
 * colour scheme change. Without a bridge the elements are still added, but a click opens no menu
 * and no colours are sent.
 */
import { paintedHex } from 'bolm-ui/theme/painted-color';
import './windows-title-bar.css';

const MENU_ICON_SVG =
  '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" stroke="currentColor" stroke-width="1.5" stroke-linecap="round" aria-hidden="true"><path d="M2.5 4.5h11M2.5 8h11M2.5 11.5h11"/></svg>';

/**
 * An unset property reads as an empty string, which becomes 0, and unreadable text becomes NaN;
 * both fall back to 1.
 */
const pageScale = () =>
  Number(getComputedStyle(document.documentElement).getPropertyValue('--bw-font-scale')) || 1;

/**
 * On Windows, adds a menu button and an area for dragging the window. Also passes on the page's colours, because the
 * system draws its window buttons into the page's title bar.
 */
export function setupWindowsTitleBar(platform: string, label: string): void {
  if (platform !== 'win32') return;
  const titleBar = window.bolmBridge?.titleBar;
  const strip = document.createElement('div');
  strip.className = 'win-tb-drag';
  const button = document.createElement('button');
  button.type = 'button';
  button.className = 'win-tb-menu';
  button.innerHTML = MENU_ICON_SVG;
  button.title = label;
  button.setAttribute('aria-label', label);
  button.setAttribute('aria-haspopup', 'menu');
  button.addEventListener('click', () => {
    const box = button.getBoundingClientRect();
    // The menu position is the page position times the scale: at 1.25, a button with left 8 and
    // bottom 32 gives x 10 and y 45.
    const scale = pageScale();
    button.dataset.open = '';
    titleBar?.popupMenu({ x: box.left * scale, y: (box.bottom + 4) * scale });
    setTimeout(() => delete button.dataset.open, 150);
  });
  document.body.append(strip, button);
  if (!titleBar) return;

  let sent = '';
  const sendColors = () => {
    const color = paintedHex('var(--d1-win)');
    const symbolColor = paintedHex('var(--bw-text)');
    const pair = `${color}${symbolColor}`;
    // An empty colour is held back, so the two go out only as a complete pair, and an unchanged
    // pair is not sent twice.
    if (!color || !symbolColor || pair === sent) return;
    sent = pair;
    titleBar.setColors({ color, symbolColor });
  };
  // Several changes within one frame each queue a call, but the comparison with `sent` lets the
  // same pair through just once.
  const soon = () => requestAnimationFrame(sendColors);
  sendColors();
  new MutationObserver(soon).observe(document.documentElement, {
    attributeFilter: ['data-theme', 'data-palette', 'style', 'class'],
  });
  matchMedia('(prefers-color-scheme: dark)').addEventListener('change', soon);
}
