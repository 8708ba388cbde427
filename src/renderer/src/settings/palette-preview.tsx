/*
 * Draws a purely decorative miniature of the application, hidden from assistive technology. The
 * palette reaches the markup only as CSS custom properties on the outer span, which everything
 * inside inherits.
 */
import type { PaletteColors } from 'bolm-ui/theme/palettes';
import type { CSSProperties } from 'react';

/**
 * `Face` picks from these by index, independently of the palette. The three sidebar rows use 0 to
 * 2, so a fourth row would need a fourth colour.
 */
const MINI_AVATAR_COLOURS = ['#e9a15a', '#7cb8ea', '#b49ae8'];

const Line = ({ w }: { w: number }) => <i className="mini-line" style={{ width: `${w}%` }} />;
const Face = ({ n }: { n: number }) => (
  <i className="mini-face" style={{ background: MINI_AVATAR_COLOURS[n] }} />
);

/** Shows a tiny picture of the application in one palette's colours. */
export function PaletteMiniPreview({ c }: { c: PaletteColors }) {
  // An entry `x` becomes the property `--m-x`. The cast below is needed because `CSSProperties`
  // doesn't declare custom properties.
  const colors = Object.fromEntries(Object.entries(c).map(([name, value]) => [`--m-${name}`, value]));
  return (
    <span className="mini" aria-hidden style={colors as CSSProperties}>
      <span className="mini-side">
        <span className="mini-dots">
          <i />
          <i />
          <i />
        </span>
        {[62, 78, 50].map((width, n) => (
          <span key={width} className="mini-row" data-on={n === 0 || undefined}>
            <Face n={n} />
            <Line w={width} />
          </span>
        ))}
      </span>
      <span className="mini-main">
        <span className="mini-says">
          <Face n={0} />
          <span>
            <Line w={88} />
            <Line w={54} />
          </span>
        </span>
        <span className="mini-mine">
          <Line w={100} />
        </span>
        <span className="mini-says">
          <Face n={1} />
          <span>
            <Line w={70} />
          </span>
        </span>
        <span className="mini-input">
          <i />
        </span>
      </span>
    </span>
  );
}
