/*
 * Asks for the agent's name and lets the person adjust the avatar that is derived from it. In the
 * draft, null for seed, kind or color means "not chosen", and `lookOf` fills it in for display.
 * The controls keep to this, so parts that weren't chosen go on following the name.
 */
import { Button } from 'bolm-ui/button';
import { critterColorOf, critterColors, critterSeedOf, wizardIds } from 'bolm-ui/critter/look';
import { TextField } from 'bolm-ui/text-field';
import { slugify } from '@/lib/slug';
import { translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { PaneSection } from '@/ui/pane-rows';
import { ColorSection } from '../look/color-section';
import { KindChoice } from '../look/kind-choice';
import { VariantRow } from '../look/variant-row';
import { lookOf } from './draft';
import { StepHead } from './step-head';
import type { StepProps } from './step-props';

const NAME_MAX = 48;

/** The avatars on offer. They stay the same until the page is reloaded, so that a person who starts over finds them. */
const wizardVariantSeeds = wizardIds(4);

/**
 * Rounding down keeps the index in range: with 5 colors, 0.9 gives 4.5 and so index 4, the last.
 * An empty list would give null, which means the color of the seed.
 */
const randomColor = () => critterColors[Math.floor(Math.random() * critterColors.length)] ?? null;

interface NameStepProps extends StepProps {
  /**
   * Only this problem is shown as an error. An empty name just blocks the way to the next step.
   */
  taken: boolean;
}

export function NameStep({ draft, change, taken }: NameStepProps) {
  // The complete look is for display. `VariantRow` gets `draft.color` in its place, so it can tell
  // a chosen color from a derived one. Rolling the dice sets seed and color but leaves a chosen
  // kind alone.
  const look = lookOf(draft);
  // The first variant on offer. Choosing it stores null instead of this seed, because a stored
  // seed would stay fixed when the name changes.
  const ownSeed = critterSeedOf(draft.name);
  // Empty if the name has no usable characters. The hint then shows '…', and the field is marked
  // invalid unless nothing has been typed yet.
  const slug = slugify(draft.name);
  return (
    <>
      <StepHead title={translate('ac.new.nameTitle')} />
      <TextField
        label={translate('newAgent.name')}
        quietLabel
        size="lg"
        maxLength={NAME_MAX}
        placeholder={translate('ac.new.namePh')}
        value={draft.name}
        error={taken && translate('ac.new.taken', { name: draft.name.trim() })}
        hint={translate('ac.new.handle', { slug: slug || '…' })}
        aria-invalid={(draft.name !== '' && !slug) || undefined}
        onChange={(event) => change({ name: event.target.value })}
      />
      <PaneSection
        title={translate('ac.new.cat')}
        aside={
          <>
            <Button
              size="sm"
              icon="dice"
              onClick={() => change({ seed: wizardIds(1)[0], color: randomColor() })}
            >
              {translate('ac.new.roll')}
            </Button>
            <Button size="sm" variant="ghost" onClick={() => change({ seed: null, kind: null, color: null })}>
              {translate('ac.new.reset')}
            </Button>
          </>
        }
      >
        <div className="wiz-stage">
          <AgentAvatar {...look} size={64} interactive />
        </div>
        <VariantRow
          seeds={[ownSeed, ...wizardVariantSeeds]}
          firstName={translate('wizard.look.variantFromName')}
          look={{ ...look, color: draft.color }}
          onChange={(seed) => change({ seed: seed === ownSeed ? null : seed })}
        />
      </PaneSection>
      <PaneSection title={translate('wizard.look.kind')}>
        <KindChoice value={look.kind} onChange={(kind) => change({ kind })} />
      </PaneSection>
      <ColorSection
        own={{ label: translate('ac.look.fromName'), color: critterColorOf(look.seed) }}
        value={draft.color}
        onChange={(color) => change({ color })}
      />
    </>
  );
}
