/*
 * Shows the colour choice for a mascot: a button for its own colour next to the heading, and
 * swatches below. Both report through the same callback, and the parent keeps the value.
 */
import { translate } from '@/lib/texts/translate';
import { ColorSwatches } from '@/ui/color-swatches';
import { PaneSection } from '@/ui/pane-rows';
import './texts';
import './look.css';

interface ColorSectionProps {
  /** The mascot's default colour, for a `value` of null. */
  own: { label: string; color: string };
  value: string | null;
  /**
   * Null returns to the mascot's own colour. The button for it does nothing while it is already
   * pressed.
   */
  onChange: (color: string | null) => void;
}

export const ColorSection = ({ own, value, onChange }: ColorSectionProps) => (
  <PaneSection
    title={translate('newAgent.color')}
    aside={
      <button
        type="button"
        className="ap-own-color"
        aria-pressed={value === null}
        onClick={() => value === null || onChange(null)}
      >
        <i style={{ background: own.color }} />
        {own.label}
      </button>
    }
  >
    <ColorSwatches
      label={translate('newAgent.color')}
      nameOf={(n) => translate('ac.look.color', { n })}
      value={value}
      onChange={onChange}
    />
  </PaneSection>
);
