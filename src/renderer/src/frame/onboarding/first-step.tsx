import { Button } from 'bolm-ui/button';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { openDmWithAgent } from '@/store/channels';
import { isCursorLeft } from '@/store/late-places';
import { sendMessage } from '@/store/sending';
import { AgentAvatar } from '@/ui/agent-avatar';
import { openSettings, startTour } from '@/ui/window-events';
import { startTourAfterReply } from '../tour/after-reply';
import { agentNameOf } from './create-onboarding-agent';
import { changeOnboarding } from './onboarding-state';
import { type AgentStepProps, StepFrame } from './step-frame';
import { taskOf } from './steps';

const SUGGESTIONS = ['sug1', 'sug2', 'sug3'] as const;

export function FirstStep({ storageKey, state, frame }: AgentStepProps) {
  const [busy, setBusy] = useState(false);
  const { agentId } = state;
  const task = taskOf(state)?.id ?? 'own';
  const finish = () => changeOnboarding(storageKey, { step: 'done', paused: false });

  const send = async (text: string) => {
    if (!agentId || busy) return;
    setBusy(true);
    const channel = await openDmWithAgent(agentId);
    setBusy(false);
    if (channel) {
      // Into this conversation, wherever the person has gone meanwhile.
      void sendMessage(channel, text);
      finish();
      startTourAfterReply(channel, agentId);
    } else if (isCursorLeft()) {
      // Leaving for the conversation has put the card aside. They are back, and have done nothing else since.
      changeOnboarding(storageKey, { paused: false });
    }
  };
  const writeMyself = async () => {
    setBusy(true);
    // The conversation opens first: what is written at once must not go elsewhere.
    const channel = agentId && (await openDmWithAgent(agentId));
    finish();
    // The tour's card would take the keys of the first sentence.
    if (channel) startTourAfterReply(channel, agentId);
    else startTour();
  };

  return (
    <StepFrame
      {...frame}
      title={translate('ob.first.title', { name: agentNameOf(state) })}
      lead={translate('ob.first.lead')}
      primary={translate('ob.first.own')}
      busy={busy}
      onPrimary={() => void writeMyself()}
    >
      <div className="ob-first">
        <AgentAvatar agentId={agentId} size={48} />
        <div className="ob-suggestions">
          {SUGGESTIONS.map((each) => {
            const text = translate(`ob.task.${task}.${each}`);
            return (
              <button key={each} type="button" disabled={busy} onClick={() => void send(text)}>
                {text}
              </button>
            );
          })}
        </div>
      </div>
      <div className="ob-more">
        {translate('ob.optional')}
        <Button size="sm" variant="ghost" icon="monitor" onClick={() => openSettings('mac')}>
          {translate('ob.computer')}
        </Button>
        <Button size="sm" variant="ghost" icon="phone" onClick={() => openSettings('account')}>
          {translate('ob.phone')}
        </Button>
      </div>
    </StepFrame>
  );
}
