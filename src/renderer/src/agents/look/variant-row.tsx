/*
 * Shows a mascot in several variants as a group of toggle buttons, which share the kind and colour
 * and differ in the seed. The parent supplies the seeds and the present look, and gets the clicked
 * seed back. Key presses in the group go to a shared hook that moves the focus.
 */
import type { AgentLook } from 'bolm-ui/critter/look';
import { useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { useRowFocus } from '@/ui/row-focus';
import './texts';
import './look.css';

interface VariantRowProps {
  /**
   * Must not contain duplicates, because each seed is the React key of its button. The names count
   * by position, so the second button is variant 2.
   */
  seeds: readonly string[];
  /** The accessible name of the first variant. */
  firstName: string;
  look: AgentLook;
  /**
   * Isn't called for the variant that is already chosen, so clicking it again doesn't save
   * anything.
   */
  onChange: (seed: string) => void;
}

/** Offers variants of the same mascot. */
export function VariantRow({ seeds, firstName, look: { seed, kind, color }, onChange }: VariantRowProps) {
  const list = useRef<HTMLDivElement>(null);
  const moveFocus = useRowFocus(list, { grid: true });
  return (
    // biome-ignore lint/a11y/useSemanticElements: a <fieldset> is for form fields, not for buttons
    <div
      ref={list}
      className="ap-variants"
      role="group"
      aria-label={translate('ac.look.variants')}
      onKeyDown={moveFocus}
    >
      {seeds.map((each, at) => (
        <button
          key={each}
          type="button"
          data-row
          aria-pressed={each === seed}
          aria-label={at === 0 ? firstName : translate('ac.look.variant', { n: at + 1 })}
          onClick={() => each === seed || onChange(each)}
        >
          <AgentAvatar seed={each} kind={kind} color={color} size={36} still />
        </button>
      ))}
    </div>
  );
}
