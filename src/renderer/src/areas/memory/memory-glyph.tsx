/*
 * Draws the small sign for a memory and the legend that explains the signs. The type is normalised
 * before it selects a shape, so the glyph can be given any string.
 */
import { translate } from '@/lib/texts/translate';
import { MEMORY_TYPES, normalizeMemoryType } from '@/rules/memories';
import { memoryTypeLabel } from './records';

/**
 * Drawn for a box of 12 by 12. The diamond starts at 0.8, and half of the 1.4 wide outline takes
 * 0.7, which leaves 0.1. Pointed corners would reach further and be cut off, hence the round
 * joins.
 */
const SHAPES = {
  user: <circle cx="6" cy="6" r="4.6" />,
  feedback: <path d="M6 .8 11.2 6 6 11.2.8 6Z" />,
  project: <path d="M2 2H10V10H2Z" />,
  reference: <path d="M6 1.2 11 10.4H1Z" />,
};

interface MemoryGlyphProps {
  type: string;
  confidence?: string;
  color?: string;
  size?: number;
}

/** The shape stands for a memory's type, and its fill for the confidence. */
export function MemoryGlyph({ type, confidence = 'confirmed', color, size = 12 }: MemoryGlyphProps) {
  // Anything but 'confirmed' is drawn as an outline, and 'intuition' has a dashed one.
  const filled = confidence === 'confirmed';
  return (
    <svg
      className="mem-glyph"
      viewBox="0 0 12 12"
      width={size}
      height={size}
      aria-hidden
      style={{ color }}
      strokeLinejoin="round"
      {...(filled ? { fill: 'currentColor' } : { fill: 'none', stroke: 'currentColor', strokeWidth: 1.4 })}
      strokeDasharray={confidence === 'intuition' ? '1.6 1.6' : undefined}
    >
      {SHAPES[normalizeMemoryType(type)]}
    </svg>
  );
}

/**
 * The glyphs here are filled, as no confidence is passed; the compact form leaves out the text
 * about confidence.
 */
export const MemoryLegend = ({ compact }: { compact: boolean }) => (
  <section className="mem-legend" aria-label={translate('armem.legend')}>
    {MEMORY_TYPES.map((type) => (
      <span key={type}>
        <MemoryGlyph type={type} size={10} />
        {memoryTypeLabel(type)}
      </span>
    ))}
    {!compact && <p>{translate('armem.legendConf')}</p>}
  </section>
);
