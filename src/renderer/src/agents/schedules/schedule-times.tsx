/*
 * Shows the controls for a schedule that the simple model can express, without keeping any state.
 * Each control gets the whole model and reports a complete new one through `onChange`; the page
 * turns that into a cron expression and passes the parsed result back in. The frequency decides
 * which other controls appear. Changes that affect several fields go through the functions of the
 * model, while the rest copy the model and replace their own fields.
 */
import { ChoiceRow } from 'bolm-ui/choice-row';
import { isFocusFree } from 'bolm-ui/return-focus';
import { ToggleGroup } from 'radix-ui';
import { useEffect, useRef } from 'react';
import { currentLang, translate } from '@/lib/texts/translate';
import { PaneSection } from '@/ui/pane-rows';
import { SegmentedControl } from '@/ui/segmented-control';
import {
  chooseFrequency,
  intervalsOf,
  type ScheduleModel,
  scheduleHasTime,
  switchIntervalUnit,
  toggleWeekday,
  WEEKDAY_ORDER,
} from './model';
import { TimeField } from './time-field';
import { defaultTimeZone } from './triggers';
import { SCHEDULE_FREQUENCIES, WEEKDAY_NAMES } from './words';

interface ModelProps {
  model: ScheduleModel;
  onChange: (model: ScheduleModel) => void;
}

function Frequency({ model, onChange }: ModelProps) {
  const list = useRef<HTMLDivElement>(null);
  // Choosing a weekday can change the frequency and so remove the focused button. The frequency then gets the focus.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs whenever the frequency changes
  useEffect(() => {
    // This also runs after the first render, and the check keeps it from taking the focus away
    // from another element. The chosen row is found by its `aria-checked`; without a match nothing
    // happens.
    if (isFocusFree()) list.current?.querySelector<HTMLElement>('[aria-checked=true]')?.focus();
  }, [model.freq]);
  return (
    <PaneSection title={translate('ac.sched.how')}>
      <div className="sched-choices" role="radiogroup" aria-label={translate('ac.sched.how')} ref={list}>
        {SCHEDULE_FREQUENCIES.map(({ freq, label }) => (
          <ChoiceRow
            key={freq}
            compact
            title={translate(label)}
            on={freq === model.freq}
            onClick={() => onChange(chooseFrequency(model, freq))}
          />
        ))}
      </div>
    </PaneSection>
  );
}

/**
 * Clicks are handled on each button and not by the group, so that `toggleWeekday` decides the
 * result: it keeps the last remaining day, for example. If Monday to Thursday are chosen and
 * Friday is added, the expression is parsed as the frequency `weekdays`, and this control
 * disappears.
 */
function Weekdays({ model, onChange }: ModelProps) {
  // The names are indexed by the number of the day, where 0 is Sunday. `WEEKDAY_ORDER` therefore
  // affects only the order on the screen, not which day is stored.
  const names = WEEKDAY_NAMES[currentLang()];
  const label = translate('ac.sched.days');
  return (
    <PaneSection title={label}>
      <ToggleGroup.Root
        className="sched-days"
        type="multiple"
        value={model.days.map(String)}
        aria-label={label}
      >
        {WEEKDAY_ORDER.map((day) => (
          <ToggleGroup.Item
            key={day}
            value={String(day)}
            aria-label={names.one[day]}
            onClick={() => onChange(toggleWeekday(model, day))}
          >
            {names.short[day]}
          </ToggleGroup.Item>
        ))}
      </ToggleGroup.Root>
    </PaneSection>
  );
}

/**
 * The texts `1` to `31`, because the toggle group compares texts. A schedule on the 31st skips the
 * months that don't have that day.
 */
const MONTH = Array.from({ length: 31 }, (_, index) => String(index + 1));

function DayOfMonth({ model, onChange }: ModelProps) {
  const label = translate('ac.sched.dom');
  return (
    <PaneSection title={label}>
      <ToggleGroup.Root
        className="sched-days"
        type="single"
        value={String(model.dom)}
        aria-label={label}
        // A click on the chosen day reports an empty value, which is ignored.
        onValueChange={(day) => day && onChange({ ...model, dom: Number(day) })}
      >
        {MONTH.map((day) => (
          <ToggleGroup.Item key={day} value={day}>
            {day}
          </ToggleGroup.Item>
        ))}
      </ToggleGroup.Root>
    </PaneSection>
  );
}

/**
 * The two units offer different numbers, so a new unit can't simply keep the old number.
 * `switchIntervalUnit` picks a suitable one: every hour becomes every 15 minutes, not every
 * minute. A new number leaves the unit unchanged.
 */
function Interval({ model, onChange }: ModelProps) {
  return (
    <PaneSection title={translate('ac.sched.every')}>
      <div className="sched-interval">
        <SegmentedControl
          label={translate('ac.sched.unit')}
          value={model.unit}
          options={[
            { value: 'min', label: translate('ac.sched.minutes') },
            { value: 'hour', label: translate('ac.sched.hours') },
          ]}
          onChange={(unit) => onChange(switchIntervalUnit(model, unit))}
        />
        <SegmentedControl
          label={translate('ac.sched.every')}
          value={String(model.every)}
          options={intervalsOf(model.unit).map((every) => ({ value: String(every), label: every }))}
          onChange={(every) => onChange({ ...model, every: Number(every) })}
        />
      </div>
    </PaneSection>
  );
}

/** Returns the city of this computer's time zone, or a text that names another time zone. */
const zoneText = (zone: string) =>
  zone === defaultTimeZone()
    ? zone.split('/').at(-1)!.replaceAll('_', ' ')
    : translate('ac.sched.otherZone', { zone });

/**
 * The time field reports only the hour and the minute, which replace those in the model. The text
 * beside it names the zone in which the time is meant: `America/New_York` appears as `New York` if
 * it is this computer's zone. For another zone the whole name is shown, until a change here moves
 * the schedule to the local zone.
 */
function Time({ model, tz, onChange }: ModelProps & { tz: string }) {
  return (
    <PaneSection title={translate('ac.sched.time')}>
      <div className="sched-time">
        <TimeField
          hour={model.hour}
          minute={model.minute}
          onChange={(time) => onChange({ ...model, ...time })}
        />
        <span>{zoneText(tz)}</span>
      </div>
    </PaneSection>
  );
}

/** The controls for common schedules. Others can only be edited as a cron expression. */
export function ScheduleTimes(props: ModelProps & { tz: string }) {
  const { model } = props;
  return (
    <>
      <Frequency {...props} />
      {model.freq === 'weekly' && <Weekdays {...props} />}
      {model.freq === 'monthly' && <DayOfMonth {...props} />}
      {model.freq === 'interval' && <Interval {...props} />}
      {scheduleHasTime(model) && <Time {...props} />}
    </>
  );
}
