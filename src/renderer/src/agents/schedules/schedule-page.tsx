/*
 * Edits one schedule of an agent or creates a new one. The stored schedule gives the base values,
 * the person's unsaved edits are laid over them, and this merged form feeds the summary, the
 * controls and the save. The cron expression is the only source for the times: the simple controls
 * are parsed from it and write back to it, and so does the text field for experts. A save first
 * looks up the newest stored schedule and stops with a message if that conflicts with the edits or
 * is gone. Only then does it write, mark the edits as stored and reload.
 */
import { Button } from 'bolm-ui/button';
import { Disclosure } from 'bolm-ui/disclosure';
import { TextArea, TextField } from 'bolm-ui/text-field';
import { useRef, useState } from 'react';
import type { Agent, AgentTrigger } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { useTimeText } from '@/runs/clock';
import { ErrorBanner } from '@/ui/error-banner';
import { PaneGroup, PaneSection, SwitchRow } from '@/ui/pane-rows';
import { usePatchForm } from '@/ui/save/patch-form';
import { useCol } from '../column/column-context';
import { AgentPaneScroll, AgentSaveBar } from '../column/pane';
import { useAgentPageDirty } from '../column/use-agent-page-dirty';
import { useFinishPage } from '../column/use-finish-page';
import { usePageWork } from '../column/use-page-work';
import { newestSchedule, removeSchedule, saveSchedule } from './changes';
import { isSaveable, nextRunOf, type ScheduleForm, scheduleForm, scheduleOf } from './form';
import { buildScheduleCron, parseScheduleCron } from './model';
import { isCronExpression } from './next-run';
import { ScheduleTimes } from './schedule-times';
import { ScheduleLoading } from './schedules-page';
import { defaultTimeZone, type ScheduleTrigger } from './triggers';
import { useOpenSchedule } from './use-open-schedule';
import { nextRunLabel, scheduleSummary } from './words';
import './schedules.css';
import './texts';

const NextRun = ({ form }: { form: ScheduleForm }) =>
  useTimeText(() => {
    // A paused schedule never shows a time, even if its expression is valid. An active one without
    // a next run shows an empty text.
    if (!form.active) return translate('ac.sched.pausedText');
    const next = nextRunOf(form);
    return next ? translate('ac.sched.next', { when: nextRunLabel(next) }) : '';
  });

/** A constant, so that every render gets the same list. */
const NO_TRIGGERS: readonly AgentTrigger[] = [];

interface EditorProps {
  agent: Agent;
  triggers: readonly AgentTrigger[];
  finish: ReturnType<typeof useFinishPage>;
}

/**
 * Must be mounted only once the agent's detail is there. The initial value of `raw` is computed a
 * single time, so a form built before the triggers are known would wrongly decide whether the
 * expression field starts open.
 */
function ScheduleEditor({ agent, triggers, finish }: EditorProps) {
  const { reload, itemKey } = useCol();
  const [schedule, noteStored] = useOpenSchedule(triggers, itemKey);
  // The key alone isn't enough: as soon as there is a schedule for the key `new`, the page treats
  // it as an existing one and offers to discard edits.
  const isNew = itemKey === 'new' && !schedule;
  const base = scheduleForm(schedule);
  const edits = usePatchForm(base);
  const form = { ...base, ...edits.over };
  // A running save keeps the form of the render in which it started. This ref lets it see what the
  // person has typed since then.
  const latest = useRef(form);
  latest.current = form;
  // The expression field starts open if the simple controls can't show the schedule. Later only
  // the person opens or closes it, so it doesn't jump while they type.
  const [raw, setRaw] = useState(() => !parseScheduleCron(form.cron));
  const { busy, failure, run, forgive } = usePageWork();
  const model = parseScheduleCron(form.cron);
  const changed = edits.count > 0;
  const saveable = isSaveable(form);
  /** Whether the person has been told that the schedule was deleted elsewhere. */
  const knownGone = useRef(false);

  const save = () => {
    // The button is disabled in this case, but `useAgentPageDirty` gets this function too.
    if (!saveable) return;
    void run(async () => {
      const next = scheduleOf(form, schedule);
      const now = schedule && (await newestSchedule(agent.id, schedule, next, triggers));
      // The error ends the run before anything is written. The reload puts the newer version under
      // the edits, which are kept, so another click on "Save" overwrites it knowingly.
      if (now && edits.conflictsWith(scheduleForm(now)).length > 0) {
        await reload();
        throw new Error(translate('ac.overtaken', { what: translate('ac.page.schedule') }));
      }
      // Only the first save stops here. The flag lets the next one pass, and the schedule is then
      // stored again although it was deleted.
      if (schedule && !now && !knownGone.current) {
        knownGone.current = true;
        await reload();
        throw new Error(translate('ac.sched.gone'));
      }
      await saveSchedule(agent.id, next, schedule, triggers);
      // Compare before the next steps, which change the base and so `latest`. The content is
      // compared because each render creates a new form object, even without an edit.
      const writtenOn = JSON.stringify(latest.current) !== JSON.stringify(form);
      edits.stored(form);
      // A save changes the id, so the hook learns what the stored schedule looks like before the
      // reload brings in the new list.
      noteStored({ ...schedule, ...next });
      await reload();
      // After edits during the save, stay on the page: the bar shows that they aren't saved.
      if (!writtenOn) finish(translate('ac.saved'));
    });
  };
  const remove = (gone: ScheduleTrigger) =>
    run(async () => {
      // If there is no `undo`, `finish` gets no function for it either. Otherwise undoing also
      // reloads, so that the schedule shows up again.
      const undo = await removeSchedule(agent.id, gone, triggers);
      await reload();
      finish(
        translate('ac.sched.removed'),
        undo &&
          (async () => {
            await undo();
            await reload();
          }),
      );
    });
  // A new schedule without a task counts as having no unsaved edits.
  useAgentPageDirty(isNew ? form.prompt !== '' : changed, save, busy);

  const what = translate('ac.sched.what', { name: agent.name });
  const unsaved = translate(isNew ? 'ac.sched.newUnsaved' : 'ac.unsaved');
  return (
    <AgentPaneScroll
      bar={
        <AgentSaveBar
          dirty={isNew || changed}
          busy={busy}
          disabled={!saveable}
          note={form.prompt.trim() ? unsaved : translate('ac.sched.needWhat')}
          onSave={save}
          onDiscard={
            isNew
              ? undefined
              : () => {
                  // After discarding, the person starts afresh: a later save of a deleted schedule
                  // has to warn again.
                  knownGone.current = false;
                  forgive();
                  edits.reset();
                }
          }
        />
      }
    >
      <div className="sched-say" role="status">
        <b>{scheduleSummary(form.cron)}</b>
        <span>
          <NextRun form={form} />
        </span>
      </div>
      <ErrorBanner>{failure}</ErrorBanner>
      {model && (
        <ScheduleTimes
          model={model}
          tz={form.tz}
          onChange={(next) => {
            // A time picked here is meant by this computer's clock, so the zone is set with it. If
            // a schedule in UTC is moved to 9:00, it then runs at 9:00 local time. Typing an
            // expression by hand leaves the zone as it is.
            edits.set('cron', buildScheduleCron(next));
            edits.set('tz', defaultTimeZone());
          }}
        />
      )}
      <PaneSection title={what}>
        <TextArea
          label={what}
          quietLabel
          autoFocus={isNew}
          placeholder={translate('ac.sched.whatPh')}
          value={form.prompt}
          onChange={(event) => edits.set('prompt', event.target.value)}
        />
      </PaneSection>
      <div className="sched-more">
        <PaneGroup>
          <SwitchRow
            title={translate('ac.sched.active')}
            sub={translate(form.active ? 'ac.sched.activeOn' : 'ac.sched.activeOff')}
            on={form.active}
            onChange={(active) => edits.set('active', active)}
          />
        </PaneGroup>
        <Disclosure label={translate('ac.sched.pro')} open={raw} onOpenChange={setRaw}>
          <TextField
            label={translate('ac.sched.cron')}
            mono
            spellCheck={false}
            autoComplete="off"
            value={form.cron}
            onChange={(event) => edits.set('cron', event.target.value)}
            aria-invalid={!isCronExpression(form.cron)}
            hint={translate('ac.sched.cronHint')}
          />
        </Disclosure>
        {schedule && (
          <Button variant="ghost" icon="trash" disabled={busy} onClick={() => void remove(schedule)}>
            {translate('ac.sched.remove')}
          </Button>
        )}
      </div>
    </AgentPaneScroll>
  );
}

/** The page on which the person edits a schedule or creates one. */
export function AgentSchedulePage({ agent }: { agent: Agent }) {
  const { detail } = useCol();
  const finish = useFinishPage();
  if (!detail) {
    return (
      <AgentPaneScroll>
        <ScheduleLoading />
      </AgentPaneScroll>
    );
  }
  return <ScheduleEditor agent={agent} triggers={detail.triggers ?? NO_TRIGGERS} finish={finish} />;
}
