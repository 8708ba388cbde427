import { critterColors } from 'bolm-ui/critter/look';
import { useRef } from 'react';
import { useRowFocus } from './row-focus';
import './color-swatches.css';

interface ColorSwatchesProps {
  label: string;
  /** Returns the accessible name of the nth colour, counted from 1. */
  nameOf: (n: number) => string;
  /** Null if no colour is selected. */
  value: string | null;
  onChange: (color: string) => void;
}

/** The colours that a mascot can have. Arrow keys only move the focus, because a choice may take effect immediately. */
export function ColorSwatches({ label, nameOf, value, onChange }: ColorSwatchesProps) {
  const list = useRef<HTMLDivElement>(null);
  const moveFocus = useRowFocus(list, { grid: true });
  return (
    <div ref={list} role="radiogroup" aria-label={label} className="swatches" onKeyDown={moveFocus}>
      {critterColors.map((color, at) => {
        const on = color === value?.toLowerCase();
        return (
          // biome-ignore lint/a11y/useSemanticElements: in native radio buttons, the arrow keys also choose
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
