import { Button } from 'bolm-ui/button';
import { Disclosure } from 'bolm-ui/disclosure';
import { TextArea, TextField } from 'bolm-ui/text-field';
import { useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { ErrorBanner } from '@/ui/error-banner';
import { PaneGroup, PaneSection, SwitchRow } from '@/ui/pane-rows';
import { useCol } from '../column/column-context';
import { AgentPaneScroll, AgentSaveBar } from '../column/pane';
import { useAgentPageDirty } from '../column/use-agent-page-dirty';
import { useFinishPage } from '../column/use-finish-page';
import { usePageWork } from '../column/use-page-work';
import { removeSchedule, saveSchedule } from './changes';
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

function NextRun({ form }: { form: ScheduleForm }) {
  if (!form.active) return translate('ac.sched.pausedText');
  const next = nextRunOf(form);
  return next && translate('ac.sched.next', { when: nextRunLabel(next) });
}

interface EditorProps {
  agent: Agent;
  schedule?: ScheduleTrigger;
  isNew: boolean;
  finish: ReturnType<typeof useFinishPage>;
}

function ScheduleEditor({ agent, schedule, isNew, finish }: EditorProps) {
  const [start] = useState(() => scheduleForm(schedule));
  const [form, setForm] = useState(start);
  const [raw, setRaw] = useState(() => !parseScheduleCron(start.cron));
  const { reload } = useCol();
  const { busy, failure, run } = usePageWork();
  const model = parseScheduleCron(form.cron);
  const set = (change: Partial<ScheduleForm>) => setForm((now) => ({ ...now, ...change }));
  const changed = JSON.stringify(form) !== JSON.stringify(start);
  const saveable = isSaveable(form);

  const save = () => {
    if (!saveable) return;
    void run(async () => {
      await saveSchedule(agent.id, scheduleOf(form, schedule), schedule);
      await reload();
      finish(translate('ac.saved'));
    });
  };
  const remove = (gone: ScheduleTrigger) =>
    run(async () => {
      const undo = await removeSchedule(agent.id, gone);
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
  // One that was only looked at can be left without a question.
  useAgentPageDirty(isNew ? form.prompt !== '' : changed, save);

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
          onDiscard={isNew ? undefined : () => setForm(start)}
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
          onChange={(next) => set({ cron: buildScheduleCron(next), tz: defaultTimeZone() })}
        />
      )}
      <PaneSection title={what}>
        <TextArea
          label={what}
          quietLabel
          autoFocus={isNew}
          placeholder={translate('ac.sched.whatPh')}
          value={form.prompt}
          onChange={(event) => set({ prompt: event.target.value })}
        />
      </PaneSection>
      <div className="sched-more">
        <PaneGroup>
          <SwitchRow
            title={translate('ac.sched.active')}
            sub={translate(form.active ? 'ac.sched.activeOn' : 'ac.sched.activeOff')}
            on={form.active}
            onChange={(active) => set({ active })}
          />
        </PaneGroup>
        <Disclosure label={translate('ac.sched.pro')} open={raw} onOpenChange={setRaw}>
          <TextField
            label={translate('ac.sched.cron')}
            mono
            spellCheck={false}
            autoComplete="off"
            value={form.cron}
            onChange={(event) => set({ cron: event.target.value })}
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

/** One schedule, or a new one. */
export function AgentSchedulePage({ agent }: { agent: Agent }) {
  const { detail, itemKey } = useCol();
  const finish = useFinishPage();
  const schedule = useOpenSchedule(detail?.triggers, itemKey);
  if (!detail) {
    return (
      <AgentPaneScroll>
        <ScheduleLoading />
      </AgentPaneScroll>
    );
  }
  return (
    <ScheduleEditor
      // Changed elsewhere, it starts over; loaded again unchanged, what is being written stays.
      key={JSON.stringify(scheduleForm(schedule))}
      agent={agent}
      schedule={schedule}
      isNew={itemKey === 'new'}
      finish={finish}
    />
  );
}
