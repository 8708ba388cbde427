/*
 * Lets the person name the agent and choose its colour, then creates it. Both values are saved
 * through `changeOnboarding` at each change and come back in `state`; only `busy` is kept here.
 * After a success, `createOnboardingAgent` itself sets the next step, so nothing here moves on.
 */
import { critterColors } from 'bolm-ui/critter/look';
import { TextField } from 'bolm-ui/text-field';
import { useState } from 'react';
import { slugify } from '@/lib/slug';
import { translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { ColorSwatches } from '@/ui/color-swatches';
import { toastFailure } from '@/ui/use-request';
import { agentNameOf, createOnboardingAgent } from './create-onboarding-agent';
import { changeOnboarding } from './onboarding-state';
import { type AgentStepProps, StepFrame } from './step-frame';
import { colorIndexOf } from './steps';

const NAME_MAX = 32;

export function CatStep({ storageKey, state, frame }: AgentStepProps) {
  const [busy, setBusy] = useState(false);
  // The task's suggested name, until the person types one. A name that was cleared stays empty and
  // doesn't bring the suggestion back.
  const name = agentNameOf(state);
  // Without a usable slug, the create button is disabled and the picture uses a fixed seed.
  const slug = slugify(name.trim());
  // Falls back to the first colour if the index is outside the list.
  const color = critterColors[colorIndexOf(state)] ?? critterColors[0];

  const create = async () => {
    setBusy(true);
    try {
      await createOnboardingAgent(storageKey, state);
    } catch (failure) {
      // The step stays open after a failure, and resetting `busy` below allows another attempt.
      toastFailure('ob.createFailed', failure);
    }
    setBusy(false);
  };

  return (
    <StepFrame
      {...frame}
      title={translate('ob.cat.title')}
      lead={translate('ob.cat.lead')}
      primary={translate('ob.cat.create', { name: name.trim() || '…' })}
      disabled={!slug}
      busy={busy}
      onPrimary={() => void create()}
    >
      <div className="ob-cat">
        <AgentAvatar seed={slug || 'zavi'} color={color} size={96} mood="success" interactive />
        <div className="ob-cat-fields">
          <TextField
            label={translate('ob.cat.name')}
            value={name}
            maxLength={NAME_MAX}
            disabled={busy}
            onChange={(event) => changeOnboarding(storageKey, { name: event.target.value })}
          />
          <ColorSwatches
            label={translate('ob.cat.color')}
            nameOf={(n) => `${translate('ob.cat.color')} ${n}`}
            value={color}
            onChange={(next) =>
              changeOnboarding(storageKey, { color: (critterColors as readonly string[]).indexOf(next) })
            }
          />
        </div>
      </div>
    </StepFrame>
  );
}
