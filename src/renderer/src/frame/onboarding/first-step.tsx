import { Button } from 'bolm-ui/button';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { openDmWithAgent } from '@/store/conversations/channels';
import { isAutoFocusPrevented } from '@/store/place/focus';
import { sendMessage } from '@/store/sending/sending';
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
      // Sent to this conversation even if the person has opened another place in the meantime.
      void sendMessage(channel, text);
      finish();
      startTourAfterReply(channel, agentId);
    } else if (isAutoFocusPrevented()) {
      // Opening the conversation paused the onboarding, but failed. The person has done nothing else, so it continues.
      changeOnboarding(storageKey, { paused: false });
    }
  };
  const writeMyself = async () => {
    setBusy(true);
    // The conversation opens first, so that nothing the person types right away ends up elsewhere.
    const channel = agentId && (await openDmWithAgent(agentId));
    finish();
    // The tour waits for the agent's answer: the tour's card takes the keyboard, and the person is about to write.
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
