/*
 * Shows the form for an agent's job and instructions, and keeps a person's edits apart from the
 * stored record. The record comes from the column, `jobFormOf` turns it into form values, and
 * `usePatchForm` lays the unsaved edits over them. Saving loads the record again, refuses if an
 * edited field has changed elsewhere, and otherwise sends only the edits. The list of versions
 * below can replace the instructions too, so it has to ask first when there are unsaved ones.
 */
import { TextArea } from 'bolm-ui/text-field';
import { useEffect, useMemo, useRef, useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { updateAgentFields } from '@/store/agents/agent-fields';
import { getApi } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { ErrorBanner } from '@/ui/error-banner';
import { PaneGroup, SwitchRow } from '@/ui/pane-rows';
import { usePatchForm } from '@/ui/save/patch-form';
import { SectionError } from '@/ui/section-states';
import { useToast } from '@/ui/toast-provider';
import { useCol } from '../column/column-context';
import { AgentPaneScroll, AgentPaneSkeleton, AgentSaveBar } from '../column/pane';
import { useAgentPageDirty } from '../column/use-agent-page-dirty';
import { usePageWork } from '../column/use-page-work';
import { useInstructionChanges } from '../instructions/use-instruction-versions';
import { InstructionVersionsList } from '../instructions/versions-list';
import { type JobForm, jobFormOf, savedBody } from './job-form';
import './texts';
import './job-page.css';

/**
 * Has an entry for each field of `JobForm`, since a conflict can concern any of them. `as const`
 * keeps the values as literal text keys instead of plain strings.
 */
const FIELD_NAMES = {
  job: 'ac.job.what',
  instructions: 'profile.instructions',
  when: 'ac.job.when',
  self: 'selfEdit.title',
} as const;

/** The page with the agent's job and instructions, and earlier versions of the instructions below. */
export function AgentJobPage({ agent }: { agent: Agent }) {
  const { detail, loadError, reload, merge, versionId } = useCol();
  const { id, name, job } = agent;
  // Stays empty until the record is loaded, which leaves `form` empty and shows the skeleton or
  // the load error. The memo keeps the same object until the record or the job in the list
  // changes.
  const stored = useMemo(() => detail && jobFormOf(detail, job), [detail, job]);
  const {
    value: form,
    count,
    patch,
    set,
    reset,
    stored: noteStored,
    conflictsWith,
  } = usePatchForm<JobForm>(stored);
  // `run` carries the save: an error thrown inside it ends up as `failure` in the banner above the
  // form.
  const { busy, failure, run, forgive } = usePageWork();
  const toast = useToast();
  const dirty = count > 0;
  // The agent and other people may have changed the record since the column was opened.
  useEffect(() => void reload(), [reload]);
  // Reloads when the versions of this agent's instructions change, so that the form and the list
  // below don't drift apart.
  useInstructionChanges(id, reload);

  /** Set while the person is asked whether another version may replace their unsaved instructions. */
  const [replacing, setReplacing] = useState<{ go: () => void } | null>(null);
  // Updated on each render, so a callback that runs after a request sees the latest text and not
  // the one from the render that created it. `undefined` means that the instructions have no
  // unsaved edit.
  const unsavedInstructions = useRef(patch.instructions);
  unsavedInstructions.current = patch.instructions;
  /** The unsaved instructions that the person has agreed to discard. */
  const discarded = useRef<string>(undefined);

  // Uses the `patch` of the render in which it was called. Text typed while the request is running
  // is therefore not part of the body, nor of what is noted as stored.
  const save = () => {
    if (!dirty) return;
    void run(async () => {
      const now = await getApi()!.getAgent(id);
      // Merged before the check, so that a refused save leaves the page with the current record.
      // Saving again then overwrites knowingly, unless the record has changed once more.
      merge(now);
      // Compares form values and not raw records, so a missing field and an empty one count as
      // equal: both become an empty string.
      const fields = conflictsWith(jobFormOf(now, job));
      if (fields.length > 0) {
        // Some labels end with a question mark.
        const labels = fields.map((field) => translate(FIELD_NAMES[field], { name }).replace('?', ''));
        // Thrown before anything is sent, so the edits stay in the form. With two conflicts the
        // labels are joined, as in "What is it for · Instructions".
        throw new Error(translate('ac.overtaken', { what: labels.join(' · ') }));
      }
      const body = savedBody(patch);
      // If this throws, the two calls below are skipped and the edits still count as unsaved.
      await updateAgentFields(id, body);
      noteStored(patch);
      // Puts the trimmed values into the record, so a job typed as `Returns ` is held as `Returns`
      // without another load.
      merge(body);
      toast.show(translate('ac.saved'));
    });
  };
  useAgentPageDirty(dirty, save, busy);

  // Has to stay below all hooks, because React needs the same hooks in the same order on each
  // render, with or without a form.
  if (!form) {
    return (
      <AgentPaneScroll>
        {loadError ? (
          <SectionError error={loadError} title={translate('ac.loadFailed')} onRetry={reload} />
        ) : (
          <AgentPaneSkeleton />
        )}
      </AgentPaneScroll>
    );
  }
  return (
    <AgentPaneScroll
      bar={
        <AgentSaveBar
          dirty={dirty}
          busy={busy}
          onSave={save}
          onDiscard={() => {
            forgive();
            reset();
          }}
        />
      }
    >
      <div className="ap-form">
        <ErrorBanner lead={`${translate('profile.saveFailed')}:`}>{failure}</ErrorBanner>
        <TextArea
          label={translate('ac.job.what')}
          placeholder={translate('profile.jobPlaceholder')}
          rows={2}
          value={form.job}
          onChange={(event) => set('job', event.target.value)}
        />
        <TextArea
          label={translate('profile.instructions')}
          hint={translate('ac.job.instrHint', { name })}
          placeholder={translate('profile.instructionsPlaceholder')}
          rows={8}
          value={form.instructions}
          onChange={(event) => set('instructions', event.target.value)}
        />
        <TextArea
          label={translate('ac.job.when', { name })}
          hint={translate('profile.whenToUseHint')}
          placeholder={translate('profile.whenToUsePlaceholder')}
          rows={2}
          value={form.when}
          onChange={(event) => set('when', event.target.value)}
        />
        <PaneGroup>
          <SwitchRow
            title={translate('selfEdit.title')}
            sub={translate('selfEdit.desc')}
            label={translate('selfEdit.title')}
            on={form.self}
            onChange={(self) => set('self', self)}
          />
        </PaneGroup>
      </div>
      <InstructionVersionsList
        agentId={id}
        agentName={name}
        current={form.instructions}
        focusVersion={versionId}
        beforeReplacing={(go) => (patch.instructions === undefined ? go() : setReplacing({ go }))}
        onInstructions={(instructions) => {
          // Merges only the instructions, so unsaved edits of the other fields are untouched.
          // Example: the person agreed to discard `Be lou`. If that is still the edit, it is reset
          // and the new version shows; if they have typed on to `Be loud`, the edit stays.
          merge({ instructions });
          // Keep instructions that the person has changed since they agreed.
          if (unsavedInstructions.current === discarded.current) reset(['instructions']);
        }}
      />
      {replacing && (
        <ConfirmDialog
          mark="edit"
          title={translate('ac.discardTitle')}
          confirm={translate('edit.discard')}
          cancel={translate('edit.keep')}
          onClose={() => setReplacing(null)}
          onConfirm={() => {
            // Remembers the exact text that was given up, before `go` starts the replacement.
            // `onInstructions` compares against it once the result is there.
            discarded.current = unsavedInstructions.current;
            setReplacing(null);
            replacing.go();
          }}
        >
          {translate('ac.job.replaceText')}
        </ConfirmDialog>
      )}
    </AgentPaneScroll>
  );
}
