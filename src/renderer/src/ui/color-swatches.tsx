import { critterColors } from 'bolm-ui/critter/look';
import { type CSSProperties, useId } from 'react';
import './color-swatches.css';

interface ColorSwatchesProps {
  label: string;
  /** Of the nth colour, counted from 1. */
  nameOf: (n: number) => string;
  /** Null: none of them. */
  value: string | null;
  onChange: (color: string) => void;
}

/** The colours that a mascot can have. */
export function ColorSwatches({ label, nameOf, value, onChange }: ColorSwatchesProps) {
  const name = useId();
  return (
    <div role="radiogroup" aria-label={label} className="swatches">
      {critterColors.map((color, at) => (
        <input
          key={color}
          type="radio"
          name={name}
          aria-label={nameOf(at + 1)}
          title={nameOf(at + 1)}
          style={{ '--swatch': color } as CSSProperties}
          checked={value === color}
          onChange={() => onChange(color)}
        />
      ))}
    </div>
  );
}
