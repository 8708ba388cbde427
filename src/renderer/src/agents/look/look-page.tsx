import {
  agentLookOf,
  type CritterKind,
  critterColorOf,
  critterColors,
  lookIcon,
  wizardIds,
} from 'bolm-ui/critter/look';
import { IconButton } from 'bolm-ui/icon-button';
import { useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import type { Agent } from '@/store/records';
import { AgentAvatar } from '@/ui/agent-avatar';
import { PaneSection } from '@/ui/pane-rows';
import { useRowFocus } from '@/ui/row-focus';
import { SegmentedControl } from '@/ui/segmented-control';
import { useCol } from '../column/column-context';
import { AgentPaneScroll } from '../column/pane';
import { KIND_NAMES } from './kind-names';
import './look-page.css';

const KINDS = Object.keys(KIND_NAMES) as CritterKind[];
const VARIANTS = 5;

/** The agent's mascot. Every choice is saved at once. */
export function AgentLookPage({ agent }: { agent: Agent }) {
  const { patch } = useCol();
  const { seed, kind } = agentLookOf(agent);
  const color = agent.avatar_color ?? null;
  /** The look that the agent came with stays on offer. */
  const [first] = useState(seed);
  const [drawn, setDrawn] = useState(() => wizardIds(VARIANTS));
  const seeds = [first, ...drawn.filter((each) => each !== first)].slice(0, VARIANTS);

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

  const variants = useRef<HTMLDivElement>(null);
  const colors = useRef<HTMLDivElement>(null);
  const moveVariant = useRowFocus(variants, { grid: true });
  const moveColor = useRowFocus(colors, { grid: true });
  const isColor = (each: string) => each.toLowerCase() === color?.toLowerCase();
  return (
    <AgentPaneScroll>
      <div className="ap-stage">
        <AgentAvatar seed={seed} kind={kind} color={color} size={112} interactive />
      </div>
      <SegmentedControl
        fill
        label={translate('wizard.look.kind')}
        value={kind}
        onChange={(next) => save({ kind: next })}
        options={KINDS.map((value) => ({ value, label: translate(KIND_NAMES[value]) }))}
      />

      <PaneSection
        title={translate('ac.look.variants')}
        aside={
          <IconButton
            size="sm"
            icon="refresh"
            label={translate('ac.look.more')}
            onClick={() => setDrawn(wizardIds(VARIANTS))}
          />
        }
      >
        {/* biome-ignore lint/a11y/useSemanticElements: no set of form fields */}
        <div
          ref={variants}
          className="ap-variants"
          role="group"
          aria-label={translate('ac.look.variants')}
          onKeyDown={moveVariant}
        >
          {seeds.map((each, at) => (
            <button
              key={each}
              type="button"
              data-row
              aria-pressed={each === seed}
              aria-label={
                at === 0
                  ? translate('wizard.look.variantBefore')
                  : translate('ac.look.variant', { n: at + 1 })
              }
              onClick={() => each === seed || save({ seed: each })}
            >
              <AgentAvatar seed={each} kind={kind} color={color} size={36} still />
            </button>
          ))}
        </div>
      </PaneSection>

      <PaneSection
        title={translate('newAgent.color')}
        aside={
          <button
            type="button"
            className="ap-own-color"
            aria-pressed={color === null}
            onClick={() => color === null || save({ color: null })}
          >
            <i style={{ background: critterColorOf(seed) }} />
            {translate('ac.look.fromCat')}
          </button>
        }
      >
        {/* biome-ignore lint/a11y/useSemanticElements: no set of form fields */}
        <div
          ref={colors}
          className="ap-colors"
          role="group"
          aria-label={translate('newAgent.color')}
          onKeyDown={moveColor}
        >
          {critterColors.map((each, at) => (
            <button
              key={each}
              type="button"
              data-row
              aria-pressed={isColor(each)}
              aria-label={translate('ac.look.color', { n: at + 1 })}
              style={{ background: each }}
              onClick={() => isColor(each) || save({ color: each })}
            />
          ))}
        </div>
      </PaneSection>
    </AgentPaneScroll>
  );
}
