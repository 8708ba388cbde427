import type { CSSProperties, HTMLAttributes, Ref } from 'react';
import { defineCritter } from './element';
import type { CritterKind } from './look';
import type { CritterState } from './poses';

defineCritter();

interface CritterAttributes extends HTMLAttributes<HTMLElement> {
  ref?: Ref<HTMLElement>;
  seed?: string;
  kind?: string;
  color?: string;
  motion?: 'lite' | 'reduce';
  state?: string;
  size?: number;
  track?: 'false';
  interactive?: 'false';
  lod?: 's';
  frame?: 'body';
  lazy?: boolean;
}

declare module 'react' {
  namespace JSX {
    interface IntrinsicElements {
      'zavi-critter': CritterAttributes;
    }
  }
}

interface CritterProps {
  seed: string;
  kind?: CritterKind;
  color?: string | null;
  state?: CritterState;
  size?: number;
  /** Undefined means full motion. */
  motion?: 'lite' | 'reduce';
  /** The mascot looks at the pointer and hops when clicked. */
  interactive?: boolean;
  lod?: 's';
  frame?: 'body';
  /** Delays the drawing until the mascot scrolls into view, for long lists. */
  lazy?: boolean;
  className?: string;
  style?: CSSProperties;
}

/** A decorative mascot. It is hidden from assistive technology, because the name is written next to it. */
export function Critter({ color, interactive = false, style, ...rest }: CritterProps) {
  return (
    // biome-ignore lint/a11y/noAriaHiddenOnFocusable: the element has no tab stop.
    <zavi-critter
      {...rest}
      color={color || undefined}
      track={interactive ? undefined : 'false'}
      interactive={interactive ? undefined : 'false'}
      aria-hidden="true"
      style={{ display: 'block', pointerEvents: interactive ? undefined : 'none', ...style }}
    />
  );
}
