import { Notice } from 'bolm-ui/notice';
import { TextArea } from 'bolm-ui/text-field';
import { useMemo, useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { updateAgentFields } from '@/store/agent-fields';
import { errorText } from '@/ui/errors';
import { PaneGroup, SwitchRow } from '@/ui/pane-rows';
import { SectionError } from '@/ui/section-states';
import { useToast } from '@/ui/toast-provider';
import { useCol } from '../column/column-context';
import { AgentPaneScroll, AgentPaneSkeleton, AgentSaveBar } from '../column/pane';
import { useAgentPageDirty } from '../column/use-agent-page-dirty';
import { InstructionVersionsList } from '../instructions/versions-list';
import { isSameForm, type JobForm, jobFormOf, savedBody, settled, trimmedForm } from './job-form';
import './texts';
import './job-page.css';

/** What the agent is for and how it works. Saved on request, with its earlier instructions below. */
export function AgentJobPage({ agent }: { agent: Agent }) {
  const { detail, loadError, reload, merge, versionId, request } = useCol();
  const { id, name, job } = agent;
  const saved = useMemo(() => detail && jobFormOf(detail, job), [detail, job]);
  const [form, setForm] = useState<JobForm | null>(saved);
  const [saving, setSaving] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const toast = useToast();
  // From then on it is the person's: what the service tells later leaves it alone.
  if (!form && saved) setForm(saved);
  const dirty = form !== null && saved !== null && !isSameForm(form, saved);

  const save = async () => {
    if (!form || !dirty || saving) return;
    setSaving(true);
    setError(null);
    const sent = trimmedForm(form);
    try {
      const body = savedBody(sent);
      await updateAgentFields(id, body);
      merge(body);
      setForm((now) => now && settled(now, form, sent));
      toast.show(translate('ac.saved'));
    } catch (failure) {
      setError(`${translate('profile.saveFailed')}: ${errorText(failure)}`);
    } finally {
      setSaving(false);
    }
  };
  useAgentPageDirty(dirty, () => void save());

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
  const set = (change: Partial<JobForm>) => setForm({ ...form, ...change });
  return (
    <AgentPaneScroll
      bar={
        <AgentSaveBar
          dirty={dirty}
          busy={saving}
          onSave={() => void save()}
          onDiscard={() => setForm(saved)}
        />
      }
    >
      <div className="ap-form">
        {error && (
          <Notice tone="error" role="alert">
            {error}
          </Notice>
        )}
        <TextArea
          label={translate('ac.job.what')}
          placeholder={translate('profile.jobPlaceholder')}
          rows={2}
          value={form.job}
          onChange={(event) => set({ job: event.target.value })}
        />
        <TextArea
          label={translate('profile.instructions')}
          hint={translate('ac.job.instrHint', { name })}
          placeholder={translate('profile.instructionsPlaceholder')}
          rows={8}
          value={form.instructions}
          onChange={(event) => set({ instructions: event.target.value })}
        />
        <TextArea
          label={translate('ac.job.when', { name })}
          hint={translate('profile.whenToUseHint')}
          placeholder={translate('profile.whenToUsePlaceholder')}
          rows={2}
          value={form.when}
          onChange={(event) => set({ when: event.target.value })}
        />
        <PaneGroup>
          <SwitchRow
            title={translate('selfEdit.title')}
            sub={translate('selfEdit.desc')}
            label={translate('selfEdit.title')}
            on={form.self}
            onChange={(self) => set({ self })}
          />
        </PaneGroup>
      </div>
      <InstructionVersionsList
        agentId={id}
        agentName={name}
        current={form.instructions}
        focusVersion={versionId}
        request={request}
        onInstructions={(instructions) => {
          merge({ instructions });
          setForm((now) => now && { ...now, instructions });
        }}
      />
    </AgentPaneScroll>
  );
}
