/*
 * Passes the agent's voice and look to the picker and saves a choice through the column's `patch`.
 * The agent's own voice and the one in effect are kept apart, so that a default can be shown as
 * selected without counting as chosen.
 */
import { agentLookOf, colorOfLook } from 'bolm-ui/critter/look';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { useCol } from '../column/column-context';
import { AgentPaneScroll } from '../column/pane';
import { voiceLabel } from './voice-label';
import { VoicePickerField } from './voice-picker-field';
import './texts';

/** The page on which the person chooses the agent's voice. Every choice is saved immediately. */
export function AgentVoicePage({ agent }: { agent: Agent }) {
  const { detail, patch } = useCol();
  const { name } = agent;
  const voice = agent.voice ?? detail?.voice ?? null;
  const look = agentLookOf(agent);
  return (
    <AgentPaneScroll>
      <p className="ap-lead">{translate('ac.voice.lead', { name })}</p>
      <VoicePickerField
        name={name}
        value={voice}
        fallback={agent.voice_effective ?? detail?.voice_effective ?? null}
        seed={look.seed}
        kind={look.kind}
        color={colorOfLook(look)}
        onChange={(next) => {
          // Compares with the agent's own voice, not the shown one: choosing the default for the
          // first time is saved, choosing the same voice again isn't.
          if (next === voice) return;
          void patch({ voice: next }, translate('ac.voice.saved', { name: voiceLabel(next) }), { voice });
        }}
      />
    </AgentPaneScroll>
  );
}
