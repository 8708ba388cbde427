/*
 * Lists an agent's schedules with a switch for each, followed by the reminders. The data comes
 * from the column's context, and a click on a row opens the editing page with the key of that
 * schedule. A switch is shown in its new position at once by merging it into the loaded detail,
 * then saved, and turned back if the save fails. The reload waits until no switch is being saved
 * any more.
 */
import { Icon } from 'bolm-ui/icon';
import { Skeleton } from 'bolm-ui/skeleton';
import { Switch } from 'bolm-ui/switch';
import { useRef } from 'react';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { PaneAddRow, PaneGroup, PaneItemRow, PaneQuiet } from '@/ui/pane-rows';
import { SectionError } from '@/ui/section-states';
import { useToast } from '@/ui/toast-provider';
import { useCol } from '../column/column-context';
import { AgentPaneScroll } from '../column/pane';
import { AgentRemindersList } from '../reminders/reminders-list';
import { placeOf, switchSchedule } from './changes';
import {
  defaultTimeZone,
  isAgentSchedule,
  listSchedules,
  type ScheduleTrigger,
  triggerConfig,
} from './triggers';
import { scheduleTitle } from './words';
import './texts';

/** Shown instead of the schedules while they load, or if that failed. */
export function ScheduleLoading() {
  const { loadError, reload } = useCol();
  if (!loadError) return <Skeleton h={52} r={12} />;
  return (
    <SectionError
      error={loadError}
      title={translate('profile.schedulesFailed')}
      onRetry={() => void reload()}
    />
  );
}

/** The browser can take many seconds to break an endless word into lines. */
const MOST_SHOWN_CHARS = 5_000;

interface ScheduleRowProps {
  schedule: ScheduleTrigger;
  onOpen: () => void;
  onSwitch: (on: boolean) => void;
}

function ScheduleRow({ schedule, onOpen, onSwitch }: ScheduleRowProps) {
  const { prompt } = triggerConfig(schedule);
  // A task of exactly 5,000 characters is shown in full. The tip uses the shortened text too,
  // since it would be just as slow to lay out.
  const task = prompt.length > MOST_SHOWN_CHARS ? `${prompt.slice(0, MOST_SHOWN_CHARS)}…` : prompt;
  const on = schedule.is_active;
  return (
    <PaneItemRow
      line
      lead={<Icon name="clock" />}
      title={scheduleTitle(schedule)}
      sub={on ? task : `${translate('profile.paused')} · ${task}`}
      tip={isAgentSchedule(schedule) ? `${task} · ${translate('reminders.byAgent')}` : task}
      off={!on}
      onClick={onOpen}
      end={<Switch label={translate('ac.sched.active')} on={on} onChange={onSwitch} />}
    />
  );
}

/** Lists an agent's schedules and reminders. */
export function AgentSchedulesPage({ agent }: { agent: Agent }) {
  const { detail, reload, merge, go } = useCol();
  const toast = useToast();
  /** How many switches are being saved. After the last one, the schedules are reloaded. */
  const switching = useRef(0);
  // `show` also runs after a failed save, when the `detail` of its render can be out of date.
  // Restoring from that old list would undo another switch that was changed in the meantime.
  const shown = useRef(detail?.triggers);
  shown.current = detail?.triggers;
  if (!detail) {
    return (
      <AgentPaneScroll>
        <ScheduleLoading />
      </AgentPaneScroll>
    );
  }

  const show = (schedule: ScheduleTrigger, on: boolean) => {
    const triggers = shown.current ?? [];
    const at = placeOf(schedule, triggers);
    // If the schedule is no longer in the list, nothing is shown differently. `with` returns a
    // copy, so the loaded list itself stays unchanged.
    if (at >= 0) merge({ triggers: triggers.with(at, { ...triggers[at]!, is_active: on }) });
  };
  // Throws if the save fails, after turning the switch back, so that the caller can report it. It
  // must be counted before the first wait, or another switch that finishes earlier would reload
  // too soon.
  const set = async (schedule: ScheduleTrigger, on: boolean) => {
    switching.current += 1;
    show(schedule, on);
    try {
      await switchSchedule(agent.id, schedule, on, detail.triggers ?? []);
    } catch (failure) {
      // Restore the switch here, because the reload after a failed save can fail too.
      show(schedule, !on);
      throw failure;
    } finally {
      switching.current -= 1;
      // With two switches in progress, the first to finish lowers the count to 1 and skips the
      // reload, which could still bring the old state of the second. The last one lowers it to 0
      // and reloads, even after a failure.
      if (switching.current === 0) await reload();
    }
  };
  const change = async (schedule: ScheduleTrigger, on: boolean) => {
    try {
      await set(schedule, on);
      // Undoing calls `set` and not `change`, so it doesn't offer to undo the undoing.
      toast.show(translate(on ? 'ac.sched.on' : 'ac.sched.off'), () => set(schedule, !on));
    } catch (failure) {
      toast.showFailure('profile.saveFailed', failure);
    }
  };
  // The editing page takes the key `new` as a request to create a schedule.
  const add = () => go('schedule', { itemKey: 'new' });
  const schedules = listSchedules(detail.triggers);
  return (
    <AgentPaneScroll>
      {schedules.length === 0 ? (
        <PaneQuiet action={translate('ac.sched.new')} onAction={add}>
          {translate('ac.sched.none', { name: agent.name })}
        </PaneQuiet>
      ) : (
        <div data-tour="agent-schedules">
          <PaneGroup>
            {schedules.map(({ key, schedule }, index) => (
              <ScheduleRow
                // Not the id, which changes with every save: the row would lose the focus.
                key={index}
                schedule={schedule}
                onOpen={() => go('schedule', { itemKey: key })}
                onSwitch={(on) => void change(schedule, on)}
              />
            ))}
            <PaneAddRow onClick={add}>{translate('ac.sched.new')}</PaneAddRow>
          </PaneGroup>
        </div>
      )}
      <PaneQuiet>{translate('ac.sched.zone', { zone: defaultTimeZone() })}</PaneQuiet>
      <AgentRemindersList agentId={agent.id} agentName={agent.name} />
    </AgentPaneScroll>
  );
}
