/*
 * Lets the person pick a task for the agent or describe one of their own. The step holds no state
 * itself: each choice and each keystroke is written to the stored onboarding state and comes back
 * through `state`, so the input survives pausing.
 */
import { ChoiceRow } from 'bolm-ui/choice-row';
import { Icon } from 'bolm-ui/icon';
import { TextField } from 'bolm-ui/text-field';
import { translate } from '@/lib/texts/translate';
import { changeOnboarding, goToNextStep } from './onboarding-state';
import { type AgentStepProps, StepFrame } from './step-frame';
import { ONBOARDING_TASKS, type TaskId, taskOf } from './steps';

export function TaskStep({ storageKey, state, frame }: AgentStepProps) {
  // Clear the name and colour, because each task suggests its own.
  const choose = (task: TaskId) => changeOnboarding(storageKey, { task, name: undefined, color: undefined });
  // Undefined if no task is stored or its id is unknown. Then no row is marked and the primary
  // button stays disabled.
  const chosen = taskOf(state);
  const own = chosen?.id === 'own';
  return (
    <StepFrame
      {...frame}
      title={translate('ob.task.title')}
      lead={translate('ob.task.lead')}
      primary={translate('ob.next')}
      disabled={!chosen || (own && !state.ownText?.trim())}
      onPrimary={() => goToNextStep(storageKey)}
    >
      <div role="radiogroup" aria-label={translate('ob.task.title')} className="ob-choices ob-tasks">
        {ONBOARDING_TASKS.map(({ id, icon }) => (
          <ChoiceRow
            key={id}
            on={id === chosen?.id}
            lead={<Icon name={icon} size={18} />}
            title={translate(`ob.task.${id}.title`)}
            sub={translate(`ob.task.${id}.text`)}
            onClick={() => choose(id)}
            onDoubleClick={() => {
              // A double click bypasses the form and its disabled button, so the rule for an empty
              // description is repeated here. `goToNextStep` reads the stored state, which already
              // contains the task from the preceding clicks.
              if (id !== 'own' || state.ownText?.trim()) goToNextStep(storageKey);
            }}
          />
        ))}
      </div>
      {own && (
        <TextField
          autoFocus
          label={translate('ob.task.ownLabel')}
          placeholder={translate('ob.task.own.text')}
          value={state.ownText ?? ''}
          onChange={(event) => changeOnboarding(storageKey, { ownText: event.target.value })}
        />
      )}
    </StepFrame>
  );
}
