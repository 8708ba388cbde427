/*
 * Shows a replaced detail as a button with a menu, either as the real text or as its placeholder.
 * The parent owns `mode`: the menu only asks for the other one through `onMode`, and the chip
 * changes when the new prop arrives. The only state kept here is whether the menu is open, so that
 * a right click can open it too.
 */
import { useState } from 'react';
import { Menu, MenuItem, MenuLabel } from '../menu';

export type PseudonymMode = 'real' | 'placeholder';

interface PseudonymChipLabels {
  /** Explains the chip at the top of its menu. */
  about: string;
  showPlaceholder: string;
  showReal: string;
  reject: string;
}

export const pseudonymChipLabels: Record<'de' | 'en', PseudonymChipLabels> = {
  de: {
    about: 'Für die KI ersetzt',
    showPlaceholder: 'Zeigen, was die KI liest',
    showReal: 'Echten Text zeigen',
    reject: 'Das ist kein personenbezogenes Datum',
  },
  en: {
    about: 'Replaced for the AI',
    showPlaceholder: 'Show what the AI reads',
    showReal: 'Show the real text',
    reject: 'This is not personal data',
  },
};

interface PseudonymChipProps {
  original: string;
  placeholder: string;
  /**
   * Reaches the DOM only as `data-type`. The person reads `typeLabel` instead.
   */
  type: string;
  typeLabel: string;
  mode: PseudonymMode;
  /**
   * Receives the mode to switch to, not the current one.
   */
  onMode: (mode: PseudonymMode) => void;
  labels: PseudonymChipLabels;
  /** Highlights the chip for a moment when the message first appears. */
  animate?: boolean;
  /**
   * Without this callback, the menu has no entry for rejecting the replacement.
   */
  onReject?: () => void;
}

/** Marks a personal detail that leaves the organisation only as a placeholder. */
export function PseudonymChip(props: PseudonymChipProps) {
  const { original, placeholder, type, typeLabel, mode, onMode, labels, animate, onReject } = props;
  const [open, setOpen] = useState(false);
  const real = mode === 'real';
  return (
    <Menu
      open={open}
      onOpenChange={setOpen}
      label={`${labels.about}: ${typeLabel}`}
      trigger={
        <button
          type="button"
          className="bw-pseudo"
          data-mode={mode}
          data-type={type}
          data-animate={animate || undefined}
          onContextMenu={(event) => {
            // Without this, the browser's own context menu would appear as well.
            event.preventDefault();
            setOpen(true);
          }}
        >
          {real ? original : placeholder}
        </button>
      }
    >
      <MenuLabel>
        {labels.about} · {typeLabel}
      </MenuLabel>
      <MenuItem
        icon={real ? 'eyeOff' : 'eye'}
        sub={real ? placeholder : original}
        onSelect={() => onMode(real ? 'placeholder' : 'real')}
      >
        {real ? labels.showPlaceholder : labels.showReal}
      </MenuItem>
      {onReject && (
        <MenuItem icon="x" onSelect={onReject}>
          {labels.reject}
        </MenuItem>
      )}
    </Menu>
  );
}
