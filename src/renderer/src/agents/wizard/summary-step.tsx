/*
 * Shows the finished draft before the agent is created: the avatar with name and handle, then one
 * row for each choice, which leads back to its step. Everything is derived from the draft on each
 * render, so a change made in an earlier step shows up at once. If the creation fails, a notice
 * offers to try again, and the entries stay as they are.
 */
import { Button } from 'bolm-ui/button';
import type { IconName } from 'bolm-ui/icon-names';
import { Notice } from 'bolm-ui/notice';
import { runtimeName } from 'bolm-ui/runtime-names';
import { slugify } from '@/lib/slug';
import { currentLang, translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { PaneGroup, PaneNavRow } from '@/ui/pane-rows';
import { describeSchedule } from '../schedules/words';
import { lookOf, scheduleModelOf, type WizardStep } from './draft';
import type { SummaryProps } from './step-props';
import { AGENT_TASK_PRESETS, presetTexts } from './task-presets';
import '../overview/texts';

interface Row {
  /**
   * The step that a click opens. It isn't unique, since access and schedule both belong to
   * 'extras', so the list uses the label as its key.
   */
  step: WizardStep;
  icon: IconName;
  label: string;
  value: string;
}

/**
 * Turns the draft into rows whose values are never blank: each choice that can be empty has a text
 * for that case.
 */
function rowsOf({ draft, modules }: Pick<SummaryProps, 'draft' | 'modules'>): Row[] {
  // Finds nothing for `own` or an empty task. The row then shows the job, or a general text if
  // there is none.
  const preset = AGENT_TASK_PRESETS.find(({ id }) => id === draft.task);
  // Falls back to the id while the list is loading, or if a chosen module isn't in it.
  const moduleName = (id: string) =>
    modules?.find(({ module_name }) => module_name === id)?.display_name ?? id;
  return [
    {
      step: 'task',
      icon: 'checklist',
      label: translate('ac.new.task'),
      value: preset
        ? presetTexts(preset, currentLang()).label
        : draft.job.trim() || translate('ac.new.noTask'),
    },
    { step: 'ai', icon: 'sparkle', label: translate('ac.page.ai'), value: runtimeName(draft.runtime) },
    {
      step: 'modules',
      icon: 'plug',
      label: translate('ac.page.modules'),
      value: draft.modules.map(moduleName).join(', ') || translate('ac.none'),
    },
    {
      step: 'extras',
      icon: 'monitor',
      label: translate('ac.page.access'),
      value: translate(`ac.os.short.${draft.level}`),
    },
    {
      step: 'extras',
      icon: 'clock',
      label: translate('ac.new.sched'),
      value: draft.hasSchedule ? describeSchedule(scheduleModelOf(draft)) : translate('ac.none'),
    },
  ];
}

export function SummaryStep({ draft, modules, creating, failure, onRetry, onOpen }: SummaryProps) {
  // The same look that the request is built from, so the avatar here is the one the agent gets.
  const look = lookOf(draft);
  return (
    <>
      <div className="wiz-agent">
        <AgentAvatar {...look} size={52} mood={creating ? 'working' : null} />
        <div>
          <b>{draft.name.trim() || translate('wizard.unnamed')}</b>
          <span>@{slugify(draft.name) || '…'}</span>
        </div>
      </div>
      {failure !== null && (
        <Notice
          className="wiz-failure"
          tone="error"
          role="alert"
          action={
            <Button size="sm" onClick={onRetry}>
              {translate('ac.retry')}
            </Button>
          }
        >
          {translate('ac.new.failed')} {failure}
        </Notice>
      )}
      <PaneGroup>
        {rowsOf({ draft, modules }).map(({ step, ...row }) => (
          <PaneNavRow key={row.label} {...row} onClick={() => onOpen(step)} />
        ))}
      </PaneGroup>
      <p className="wiz-note">{translate('ac.new.later')}</p>
    </>
  );
}
