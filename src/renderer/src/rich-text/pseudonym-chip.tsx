/*
 * Shows a hidden detail as a button with either its real text or its placeholder. The component
 * keeps no state: a click only calls `onToggle`, and the text changes once the caller passes the
 * other `mode`. Labels are passed in as well, so the caller chooses the language.
 */
import { Icon } from 'bolm-ui/icon';

export type PseudonymMode = 'real' | 'placeholder';

export interface PseudonymLabels {
  showPlaceholder: string;
  showReal: string;
  reject: string;
}

export const PSEUDONYM_LABELS: Record<'de' | 'en', PseudonymLabels> = {
  de: {
    showPlaceholder: 'Zeigen, was das Modell liest',
    showReal: 'Echten Text zeigen',
    reject: 'Nicht mehr verbergen',
  },
  en: {
    showPlaceholder: 'Show what the model reads',
    showReal: 'Show the real text',
    reject: 'Stop hiding this',
  },
};

interface PseudonymChipProps {
  original: string;
  placeholder: string;
  typeLabel?: string;
  mode: PseudonymMode;
  onToggle: () => void;
  labels: PseudonymLabels;
  /**
   * False is turned into `undefined`, because React would otherwise write the attribute as "false"
   * and a selector for its presence would still match.
   */
  animate?: boolean;
  /**
   * Without it, the chip has no reject button.
   */
  onReject?: () => void;
}

/** A hidden detail: a click changes between the real text and what the model reads in its place. */
export function PseudonymChip(props: PseudonymChipProps) {
  const { original, placeholder, typeLabel, mode, onToggle, labels, animate, onReject } = props;
  // Names what a click will do, not the current state: in mode `real`, it offers the placeholder.
  const action = mode === 'real' ? labels.showPlaceholder : labels.showReal;
  return (
    <span className="bw-pseudo" data-mode={mode} data-animate={animate || undefined}>
      <button type="button" title={typeLabel ? `${typeLabel} · ${action}` : action} onClick={onToggle}>
        {mode === 'real' ? original : placeholder}
      </button>
      {onReject ? (
        <button
          type="button"
          className="bw-pseudo-reject"
          title={labels.reject}
          aria-label={labels.reject}
          onClick={onReject}
        >
          <Icon name="x" size={10} />
        </button>
      ) : null}
    </span>
  );
}
