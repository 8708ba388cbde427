/*
 * Lets the person choose the access level and, if they want, set up a first schedule. Each control
 * writes straight into the wizard's draft through `change`, so nothing is kept here and leaving
 * the step loses nothing. `draft.hasSchedule` decides whether the schedule's fields or the offer
 * to add one are shown.
 */
import { Button } from 'bolm-ui/button';
import { TextArea } from 'bolm-ui/text-field';
import { translate } from '@/lib/texts/translate';
import { PaneQuiet, PaneSection } from '@/ui/pane-rows';
import { SegmentedControl } from '@/ui/segmented-control';
import { TimeField } from '../schedules/time-field';
import { describeSchedule } from '../schedules/words';
import { scheduleModelOf } from './draft';
import { StepHead } from './step-head';
import type { StepProps } from './step-props';
import '../access/texts';

/**
 * The sentence on top is built from the same model as the request's cron expression, so it follows
 * each change of frequency or time. `TimeField` gets `change` itself as its callback, so what it
 * reports is merged into the draft as it is and must use the draft's keys. Removing the schedule
 * only clears `hasSchedule`: frequency, time and prompt stay in the draft and are back if the
 * person adds it again.
 */
function FirstSchedule({ draft, change, name }: StepProps) {
  return (
    <div className="wiz-schedule">
      <p className="wiz-when">{describeSchedule(scheduleModelOf(draft))}</p>
      <div className="wiz-times">
        <SegmentedControl
          label={translate('ac.sched.how')}
          value={draft.freq}
          options={[
            { value: 'daily', label: translate('ac.freq.daily') },
            { value: 'weekdays', label: translate('ac.freq.weekdaysShort') },
            { value: 'weekly', label: translate('ac.freq.monday') },
          ]}
          onChange={(freq) => change({ freq })}
        />
        <TimeField hour={draft.hour} minute={draft.minute} onChange={change} />
      </div>
      <TextArea
        label={translate('ac.sched.what', { name })}
        rows={2}
        placeholder={translate('ac.sched.whatPh')}
        value={draft.prompt}
        onChange={(event) => change({ prompt: event.target.value })}
      />
      <Button size="sm" variant="ghost" onClick={() => change({ hasSchedule: false })}>
        {translate('ac.new.noSched')}
      </Button>
    </div>
  );
}

/**
 * The level's value is also part of the text keys: 'view' reads `os.view` and `os.desc.view`. A
 * new level therefore needs both texts, as well as the short one that the summary shows.
 */
export function ExtrasStep(props: StepProps) {
  const { draft, change, name } = props;
  return (
    <>
      <StepHead title={translate('ac.new.extrasTitle')}>{translate('ac.new.extrasLead', { name })}</StepHead>
      <PaneSection title={translate('os.title')}>
        <SegmentedControl
          fill
          label={translate('os.title')}
          value={draft.level}
          options={(['off', 'view', 'control'] as const).map((value) => ({
            value,
            label: translate(`os.${value}`),
          }))}
          onChange={(level) => change({ level })}
        />
        <p className="ap-note">{translate(`os.desc.${draft.level}`)}</p>
      </PaneSection>
      <PaneSection title={translate('ac.new.sched')}>
        {draft.hasSchedule ? (
          <FirstSchedule {...props} />
        ) : (
          <PaneQuiet action={translate('ac.sched.new')} onAction={() => change({ hasSchedule: true })}>
            {translate('ac.new.schedNone')}
          </PaneQuiet>
        )}
      </PaneSection>
    </>
  );
}
