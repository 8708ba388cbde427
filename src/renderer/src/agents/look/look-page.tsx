/*
 * Shows an agent's mascot with controls for its kind, variant and colour. The look is derived from
 * the agent record on each render, so a choice shows up here once the record changes. Each control
 * passes only its own part to a common save function, which adds the rest and patches the agent.
 * Local state holds only the variants on offer.
 */
import { agentLookOf, type CritterKind, critterColorOf, lookIcon, wizardIds } from 'bolm-ui/critter/look';
import { IconButton } from 'bolm-ui/icon-button';
import { useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { PaneSection } from '@/ui/pane-rows';
import { useCol } from '../column/column-context';
import { AgentPaneScroll } from '../column/pane';
import { ColorSection } from './color-section';
import { KindChoice } from './kind-choice';
import { VariantRow } from './variant-row';
import './look.css';

const VARIANTS = 5;

/** The page on which the person chooses the agent's mascot. Every choice is saved immediately. */
export function AgentLookPage({ agent }: { agent: Agent }) {
  const { patch } = useCol();
  const { seed, kind } = agentLookOf(agent);
  const color = agent.avatar_color ?? null;
  /** The variant that the agent had when the page was opened. It always stays on offer. */
  const [first] = useState(seed);
  // Passed as a function so that the ids are made for the first render only. Later, the refresh
  // button replaces them.
  const [variants, setVariants] = useState(() => wizardIds(VARIANTS));
  // The first variant is removed from the others because the row uses seeds as React keys, which
  // must be unique. With five others that makes six, and the last one is cut.
  const seeds = [first, ...variants.filter((each) => each !== first)].slice(0, VARIANTS);

  // `next` overrides just the part that was chosen: a new kind is saved with the present seed and
  // colour. A colour of null overrides too, which is how the own colour is restored.
  const save = (next: { seed?: string; kind?: CritterKind; color?: string | null }) => {
    const chosen = { seed, kind, color, ...next };
    void patch(
      {
        icon: lookIcon(chosen.kind, chosen.seed),
        avatar_color: chosen.color,
        color: chosen.color,
      },
      translate('ac.look.saved'),
      { icon: agent.icon ?? null, avatar_color: color, color },
    );
  };

  return (
    <AgentPaneScroll>
      <div className="ap-stage">
        <AgentAvatar seed={seed} kind={kind} color={color} size={112} interactive />
      </div>
      <KindChoice value={kind} onChange={(next) => save({ kind: next })} />

      <PaneSection
        title={translate('ac.look.variants')}
        aside={
          <IconButton
            size="sm"
            icon="refresh"
            label={translate('ac.look.more')}
            onClick={() => setVariants(wizardIds(VARIANTS))}
          />
        }
      >
        <VariantRow
          seeds={seeds}
          firstName={translate('wizard.look.variantBefore')}
          look={{ seed, kind, color }}
          onChange={(next) => save({ seed: next })}
        />
      </PaneSection>

      <ColorSection
        own={{ label: translate('ac.look.fromCat'), color: critterColorOf(seed) }}
        value={color}
        onChange={(next) => save({ color: next })}
      />
    </AgentPaneScroll>
  );
}
