/*
 * Renders the step in which the agent's task is selected, either from presets or in the person's
 * own words. It keeps no state: the selection is read from the draft and each click or edit goes
 * back to the owner as a patch. The draft's job and instructions belong to the current selection,
 * while `own` stores the person's texts as long as a preset has taken their place. The link at the
 * end closes the column and opens the template gallery, by way of `leaveColumnForm` if the person
 * has written something.
 */
import { ChoiceRow } from 'bolm-ui/choice-row';
import { Icon } from 'bolm-ui/icon';
import { TextArea } from 'bolm-ui/text-field';
import { currentLang, translate } from '@/lib/texts/translate';
import { isFieldInUse } from '@/lib/writing';
import { closeAgentColumn } from '@/store/panels';
import { leaveColumnForm } from '@/store/place/column-form';
import { PaneLinkRow } from '@/ui/pane-rows';
import { setTemplateGalleryOpen } from '../templates/gallery-open';
import { OWN_TASK } from './draft';
import { StepHead } from './step-head';
import type { StepProps } from './step-props';
import { AGENT_TASK_PRESETS, presetTexts } from './task-presets';

export function TaskStep({ draft, change }: StepProps) {
  const own = draft.task === OWN_TASK;
  // Does nothing if the own task is already selected: the stored texts can be older than what is
  // in the field and would overwrite it.
  const describeOwn = () => own || change({ task: OWN_TASK, ...draft.own });
  const openGallery = () => {
    // Runs at once or is handed to `leaveColumnForm`, so nothing closes before that function lets
    // it.
    const go = () => {
      closeAgentColumn();
      setTemplateGalleryOpen(true);
    };
    // Only the person's own words are worth a question: a preset is quickly selected again.
    const written = draft.name.trim() || (own ? draft : draft.own).job.trim();
    // With a preset selected, `draft.job` is the preset's text, so the stored own job is examined
    // instead. A name of only spaces counts as nothing written.
    if (written) leaveColumnForm(go);
    else go();
  };
  return (
    <>
      <StepHead title={translate('ac.new.taskTitle')}>{translate('ac.new.taskLead')}</StepHead>
      <div role="radiogroup" aria-label={translate('ac.new.task')} className="ap-choices">
        {AGENT_TASK_PRESETS.map((preset) => {
          // A click copies these texts into the draft, in the language of that moment. The own
          // texts are stored only when leaving the own task; going from preset to preset leaves
          // them untouched.
          const { label, job, instructions } = presetTexts(preset, currentLang());
          return (
            <ChoiceRow
              key={preset.id}
              sm
              on={draft.task === preset.id}
              lead={<Icon name={preset.icon} />}
              title={label}
              sub={job}
              onClick={() =>
                change({
                  task: preset.id,
                  job,
                  instructions,
                  ...(own && { own: { job: draft.job, instructions: draft.instructions } }),
                })
              }
            />
          );
        })}
        <ChoiceRow
          sm
          on={own}
          lead={<Icon name="edit" />}
          title={translate('ac.new.own')}
          sub={!own && translate('ac.new.ownSub')}
          onClick={describeOwn}
        />
      </div>
      {own && (
        <TextArea
          autoFocus={!isFieldInUse()}
          className="wiz-own"
          label={translate('ac.new.own')}
          quietLabel
          rows={3}
          placeholder={translate('ac.new.ownPh')}
          value={draft.job}
          onChange={(event) => change({ job: event.target.value })}
        />
      )}
      <p className="wiz-note">{translate('agentInstall.fromTemplateHint')}</p>
      <PaneLinkRow icon="board" onClick={openGallery}>
        {translate('agentInstall.fromTemplate')}
      </PaneLinkRow>
    </>
  );
}
