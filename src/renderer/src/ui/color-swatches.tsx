import { critterColors } from 'bolm-ui/critter/look';
import { useRef } from 'react';
import { useRowFocus } from './row-focus';
import './color-swatches.css';

interface ColorSwatchesProps {
  label: string;
  /** Of the nth colour, counted from 1. */
  nameOf: (n: number) => string;
  /** Null: none of them. */
  value: string | null;
  onChange: (color: string) => void;
}

/** The colours that a mascot can have. The arrows only move: a choice may have effects at once. */
export function ColorSwatches({ label, nameOf, value, onChange }: ColorSwatchesProps) {
  const list = useRef<HTMLDivElement>(null);
  const moveFocus = useRowFocus(list, { grid: true });
  return (
    <div ref={list} role="radiogroup" aria-label={label} className="swatches" onKeyDown={moveFocus}>
      {critterColors.map((color, at) => {
        const on = color === value?.toLowerCase();
        return (
          // biome-ignore lint/a11y/useSemanticElements: the arrows of a native one choose
          <button
            key={color}
            type="button"
            role="radio"
            data-row
            aria-checked={on}
            aria-label={nameOf(at + 1)}
            style={{ background: color }}
            onClick={() => on || onChange(color)}
          />
        );
      })}
    </div>
  );
}
