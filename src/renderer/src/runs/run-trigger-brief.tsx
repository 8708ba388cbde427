/*
 * Draws the head of a run's history: icon, kind, start time, title, a mark if the run was stopped
 * and a button if there is a link. Details come from the trigger first, and the run's own record
 * fills in the source if the trigger has none. The source then decides the icon of a run without a
 * trigger and the label of one without a module name.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { sentenceCase } from 'bolm-ui/runs/sentences';
import type { RunTrace } from 'bolm-ui/runs/trace';
import { RunBrief } from 'bolm-ui/runs/trace-view';
import { currentLang, translate } from '@/lib/texts/translate';
import { httpUrlOrNull, openUrlExternally } from '@/rich-text/links';
import { eventTypeLabel, moduleDisplayName } from '@/triggers/module-names';
import { runSourceIcon, runSourceLabel } from '@/triggers/run-source';
import { stripSchedulePrefix } from '@/triggers/schedule-prefix';
import type { Trigger } from '@/triggers/trigger';
import { TriggerLogo } from '@/triggers/trigger-logo';
import { dayKey, formatClock, formatDayHeading } from '@/ui/dates';

/** Writes "today" and "yesterday" in lower case, because the label is in the middle of a line. */
function dayTimeLabel(time: number): string {
  const heading = formatDayHeading(time);
  const yesterday = new Date();
  // `setDate` also handles the start of a month: on the 1st, day 0 is the last day of the month
  // before. Subtracting 24 hours instead could miss the day when the clocks change.
  yesterday.setDate(yesterday.getDate() - 1);
  const near = [dayKey(Date.now()), dayKey(yesterday)].includes(dayKey(time));
  return `${near ? heading.toLocaleLowerCase(currentLang()) : heading} ${formatClock(time)}`;
}

/**
 * Joins module and event, as in "module · event". Empty parts are filtered out, so no separator is
 * left over. A reminder has a fixed label, whatever else its trigger contains.
 */
function kindLabel(trigger: Trigger | null, source: string | undefined): string {
  if (trigger?.kind === 'reminder') return translate('trigger.reminder');
  const module = trigger?.module_display_name || moduleDisplayName(trigger?.module_name);
  const event = trigger?.event_label || eventTypeLabel(trigger?.event_type);
  return [module || runSourceLabel(source), event].filter(Boolean).join(' · ');
}

/** Shows what started a run, and when. */
export function RunTriggerBrief({ run, trigger }: { run: RunTrace; trigger: Trigger | null }) {
  // `||` also skips an empty string, which `toRunInfo` in traces.ts writes for a missing source.
  const source = trigger?.source || run.info?.source || (trigger?.module_name ? 'module_event' : undefined);
  const title = trigger?.title ?? '';
  const url = httpUrlOrNull(trigger?.url);
  return (
    <RunBrief
      icon={trigger ? <TriggerLogo trigger={trigger} /> : <Icon name={runSourceIcon(source)} size={14} />}
      meta={[kindLabel(trigger, source), dayTimeLabel(run.startedAt)].filter(Boolean).join(' · ')}
      text={(trigger?.kind === 'reminder' ? stripSchedulePrefix('reminder', title) : title) || undefined}
      status={
        run.stopped ? (
          <>
            <Icon name="stop" size={11} />
            {sentenceCase(translate('stop.stopped'), currentLang())}
          </>
        ) : undefined
      }
      action={
        url ? (
          <Button size="sm" title={url} onClick={() => openUrlExternally(url)}>
            {translate('trigger.open')}
          </Button>
        ) : undefined
      }
    />
  );
}
