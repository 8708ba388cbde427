/*
 * Draws the parts as arcs of one ring, with a number and a caption in the middle. Each part is a
 * full circle whose dash pattern shows just its share, turned on by the shares before it. Entering
 * an arc reports its index through `onPick` and leaving the drawing reports null; the parent keeps
 * the selection and hands it back as `picked`.
 */
import { valueText } from './scale';

interface PiePart {
  label: string;
  value: number;
  color: string;
}

interface PieProps {
  parts: readonly PiePart[];
  unit: string;
  size: number;
  locale: string;
  totalLabel: string;
  picked: number | null;
  onPick: (index: number | null) => void;
}

const RADIUS = 84;
/**
 * Circumference, about 527.8. A share of 0.25 gets a dash of 131.9 minus the gap of 2, so 129.9.
 */
const ROUND = 2 * Math.PI * RADIUS;

/** A ring with the total in its middle, or the value of the selected part. */
export function Pie({ parts, unit, size, locale, totalLabel, picked, onPick }: PieProps) {
  const total = parts.reduce((sum, part) => sum + part.value, 0);
  const chosen = picked === null ? undefined : parts[picked];
  // Grows while the parts are mapped, so arcs follow the order of `parts`.
  let passed = 0;
  return (
    <svg
      width={size}
      height={size}
      viewBox="-110 -110 220 220"
      aria-hidden
      onPointerLeave={() => onPick(null)}
    >
      {parts.map((part, i) => {
        // A total of 0 would otherwise divide to NaN.
        const share = total ? part.value / total : 0;
        const start = passed;
        passed += share;
        // A single part gets no gap, so its ring closes.
        const gap = parts.length > 1 ? 2 : 0;
        return (
          <circle
            key={part.label + i}
            className="bw-chart-slice"
            r={RADIUS}
            fill="none"
            style={{ stroke: part.color }}
            strokeWidth={picked === i ? 32 : 26}
            strokeDasharray={`${Math.max(0, share * ROUND - gap)} ${ROUND}`}
            strokeDashoffset={-start * ROUND}
            transform="rotate(-90)"
            onPointerEnter={() => onPick(i)}
          />
        );
      })}
      <text className="bw-chart-sum" textAnchor="middle" y={2}>
        {valueText(chosen?.value ?? total, unit, locale)}
      </text>
      <text className="bw-chart-text" textAnchor="middle" y={20}>
        {chosen?.label ?? totalLabel}
      </text>
    </svg>
  );
}
