/*
 * Shows the modules that suit the chosen task and lets the person connect one or move on. The task
 * comes from the stored onboarding state, and its module ids become the rows. A click on any row
 * pauses the onboarding and opens the modules tab, while the primary button and the skip button
 * both advance the stored step without checking whether a module is connected.
 */
import { Button } from 'bolm-ui/button';
import { Group } from 'bolm-ui/group';
import { Icon } from 'bolm-ui/icon';
import { ListRow } from 'bolm-ui/list-row';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { openModulesTab } from '@/ui/window-events';
import { agentNameOf } from './create-onboarding-agent';
import { changeOnboarding, goToNextStep } from './onboarding-state';
import { type AgentStepProps, StepFrame } from './step-frame';
import { type TaskId, taskOf } from './steps';

const moduleIcon = (id: string) => {
  // This id needs its own case because it doesn't contain "mail". "gmail" passes the test below,
  // whereas "sentry" and "github" end up with the plug.
  if (id === 'imap') return 'globe';
  return id === 'outlook' || id.includes('mail') ? 'mail' : 'plug';
};

export function ModuleStep({ storageKey, state, frame }: AgentStepProps) {
  const names = useStore((app) => app.moduleNames);
  const task = taskOf(state);
  // Partial, because the other tasks have no modules and `nextOnboardingStep` leaves this step out
  // for them.
  const leads: Partial<Record<TaskId, string>> = {
    mail: translate('ob.module.mail.lead'),
    errors: translate('ob.module.errors.lead'),
    invoices: translate('ob.module.invoices.lead'),
  };
  const connect = () => {
    // Changes `paused` but not `step`, so resuming leads back to this step.
    changeOnboarding(storageKey, { paused: true });
    openModulesTab('org');
  };
  return (
    <StepFrame
      {...frame}
      title={translate('ob.module.title', { name: agentNameOf(state) })}
      lead={task && leads[task.id]}
      primary={translate('ob.next')}
      secondary={
        <Button variant="ghost" onClick={() => goToNextStep(storageKey)}>
          {translate('ob.skip')}
        </Button>
      }
      onPrimary={() => goToNextStep(storageKey)}
    >
      <Group look="card">
        {task?.modules.map((id) => (
          <ListRow
            key={id}
            variant="nav"
            look="card"
            lead={<Icon name={moduleIcon(id)} size={18} />}
            title={names[id] ?? translate(`ob.mod.${id}`)}
            onClick={connect}
          />
        ))}
      </Group>
      <ul className="ob-promises">
        {(['ob.module.perm1', 'ob.module.perm2', 'ob.module.perm3'] as const).map((key) => (
          <li key={key}>
            <Icon name="check" size={14} />
            {translate(key)}
          </li>
        ))}
      </ul>
    </StepFrame>
  );
}
