/*
 * Lets the person choose where a template's agent goes and which runtime it uses, then creates it
 * and moves to its conversation. The add step first looks for an agent left by an earlier attempt
 * without a response, and sends a new request only if it finds none. It then records the result
 * with the pending template, which comes back as the installed prop, and goes to the agent. Once
 * that run is over, the dialog gives way to the one listing modules still to connect. A failure
 * stays in the form, where the person can try again.
 */
import { StatusChip } from 'bolm-ui/badge';
import { Button } from 'bolm-ui/button';
import { ConsentButton } from 'bolm-ui/consent-button';
import { Dialog } from 'bolm-ui/dialog';
import { runtimeName } from 'bolm-ui/runtime-names';
import { Select } from 'bolm-ui/select';
import { useState } from 'react';
import { ApiError, toApiError } from '@/lib/api/api-error';
import type { AgentRuntime } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { useBolmModules } from '@/modules/use-modules';
import { reloadAgents } from '@/store/agents/agents';
import { type Creation, creationIn, creationOf, findCreated } from '@/store/agents/lost-creation';
import { openDmWithAgent } from '@/store/conversations/channels';
import { leaveColumnForm } from '@/store/place/column-form';
import { switchContext } from '@/store/session/orgs';
import { getApi, getState, useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { ErrorBanner } from '@/ui/error-banner';
import { notifyModulesChanged } from '@/ui/window-events';
import { isRuntimeReady, templateModuleRows, templateRuntimeFor } from './catalog';
import { InstalledDialog } from './installed-dialog';
import { markTemplateInstalled, type TemplateInstallResult } from './pending-template';
import { type AgentTemplate, templateLanguage } from './template';
import { TemplateModules } from './template-modules';
import './install.css';

/**
 * The select works with string values, so this one represents the null organisation id; the add
 * step turns it back into null.
 */
const PERSONAL_CONTEXT = '__personal__';
const RUNTIMES: readonly AgentRuntime[] = ['zavi', 'claude_code', 'codex'];

interface AgentInstallDialogProps {
  template: AgentTemplate;
  installed?: TemplateInstallResult;
  onClose: () => void;
}

/**
 * Opens the new agent's conversation, in the organisation where it was created. If the person has unsaved edits,
 * resolves immediately and continues once they have agreed to leave them.
 */
async function goToNewAgent(agentId: string, orgId: string | null): Promise<void> {
  // The order matters: the agents are reloaded after the context has changed, and the conversation
  // is opened last. The context is compared again here because this may run much later, after the
  // person has agreed.
  const go = async () => {
    if (orgId !== getState().contextOrgId) await switchContext(orgId);
    await reloadAgents();
    await openDmWithAgent(agentId);
  };
  // Without a change of context the open form needs no consent to be left.
  if (orgId === getState().contextOrgId) return go();
  // If the callback runs at once, its promise is in the array and gets awaited, so its errors
  // reach the caller. If it is put off, the array is still empty, and awaiting undefined ends
  // immediately.
  const going: Promise<void>[] = [];
  leaveColumnForm(() => going.push(go()));
  await going[0];
}

export function AgentInstallDialog({ template, installed, onClose }: AgentInstallDialogProps) {
  const modules = useBolmModules();
  const claude = useStore((state) => state.claude?.state === 'connected');
  const codex = useStore((state) => state.codex?.state === 'connected');
  const orgs = useStore((state) => state.orgs);
  const here = useStore((state) => state.contextOrgId) ?? PERSONAL_CONTEXT;
  // Only the initial value follows the context. A later switch changes the current context but not
  // the place that was chosen.
  const [place, setPlace] = useState(here);
  // Null means that the person hasn't chosen, so the suggested runtime may still change as
  // accounts load.
  const [chosen, setChosen] = useState<AgentRuntime | null>(null);
  // While true, a second add, closing and changes to the choices are blocked.
  const [busy, setBusy] = useState(false);
  const [failure, setFailure] = useState<unknown>(null);
  /** An attempt that got no response. It may have created the agent. */
  const [lost, setLost] = useState<(Creation & { orgId: string | null }) | null>(null);

  // Stays without a set until the modules are loaded, so that unknown isn't mistaken for nothing
  // connected.
  const connected =
    modules.data && new Set(modules.data.filter((one) => one.connected).map((one) => one.module_name));
  // The result arrives while the add step is still moving to the agent. Waiting until it is no
  // longer busy mounts the next dialog after that move, so its closing on a context switch isn't
  // triggered by it.
  if (installed && !busy) {
    return <InstalledDialog template={template} result={installed} connected={connected} onClose={onClose} />;
  }

  const lang = templateLanguage();
  const runtimes = { claude, codex };
  // Computed with every render, since the person's accounts may still be loading when the dialog opens.
  const runtime = chosen ?? templateRuntimeFor(template, runtimes);
  // The connected modules are used only for the current context; for another place the rows get
  // null, which hides their badges.
  const isHere = place === here;

  const add = async () => {
    if (busy) return;
    setBusy(true);
    setFailure(null);
    const orgId = place === PERSONAL_CONTEXT ? null : place;
    let asked: Creation | undefined;
    // A lost attempt counts only for its own organisation. If it was made in 'o-1' and the person
    // then picks the personal context, this is null and a new agent is requested.
    const earlier = lost?.orgId === orgId ? lost : null;
    try {
      const made = earlier && (await findCreated(earlier, orgId));
      // Recorded before the request, so that a retry can recognise what the request created. If
      // this step itself fails, nothing was sent and asked stays undefined.
      if (!made) asked = isHere ? creationOf(template.name) : await creationIn(orgId, template.name);
      const { agent, missing_modules: missing = [] } = made
        ? { agent: made }
        : await getApi()!.createAgentFromTemplate({ template: template.slug, lang, runtime, org_id: orgId });
      // Done before the move, since it also removes the stored slug; a reload from then on no
      // longer offers this template.
      markTemplateInstalled(template.slug, { id: agent.id, name: agent.name, missing });
      await goToNewAgent(agent.id, orgId);
      notifyModulesChanged();
    } catch (reason) {
      // A refusal leaves nothing to look for. When a retry in the same place fails, the first
      // record is kept, because the agent may stem from that first request.
      if (!earlier && asked && !toApiError(reason).refused) setLost({ ...asked, orgId });
      // A 404 is shown as the template being gone, in place of the raw error.
      const isGone = reason instanceof ApiError && reason.status === 404;
      setFailure(isGone ? translate('agentInstall.gone') : reason);
    }
    // Reached after success and failure alike, since the catch block doesn't rethrow.
    setBusy(false);
  };

  return (
    <Dialog
      title={translate('agentInstall.title')}
      onClose={() => busy || onClose()}
      quietFocus
      footer={
        <>
          <Button variant="ghost" disabled={busy} onClick={onClose}>
            {translate('cancel')}
          </Button>
          <ConsentButton variant="primary" loading={busy} onClick={() => void add()}>
            {translate('agentInstall.add')}
          </ConsentButton>
        </>
      }
    >
      <div className="install">
        <div className="install-head">
          <AgentAvatar {...template.look} size={72} interactive />
          <div>
            <b>{template.name}</b>
            <span>{template.tagline[lang]}</span>
            <StatusChip>{translate('agentInstall.curated')}</StatusChip>
          </div>
        </div>
        <p>{template.description[lang]}</p>
        <div className="install-choices">
          {orgs.length > 0 && (
            <Select
              label={translate('agentInstall.context')}
              value={place}
              disabled={busy}
              options={[
                { value: PERSONAL_CONTEXT, label: translate('org.personal') },
                ...orgs.map(({ id, name }) => ({ value: id, label: name })),
              ]}
              onChange={setPlace}
            />
          )}
          <Select
            label={translate('agentInstall.runtime')}
            hint={translate('agentInstall.recommended', { runtime: runtimeName(template.runtime) })}
            value={runtime}
            disabled={busy}
            options={RUNTIMES.map((id) => {
              // Runtimes without a connected account stay visible but can't be picked; 'zavi' is
              // always available.
              const ready = isRuntimeReady(id, runtimes);
              const name = runtimeName(id);
              return {
                value: id,
                label: ready ? name : translate('agentInstall.notConnected', { runtime: name }),
                disabled: !ready,
              };
            })}
            onChange={setChosen}
          />
        </div>
        <TemplateModules rows={templateModuleRows(template, isHere ? connected : null)}>
          {!isHere && <p className="bw-hint">{translate('agentInstall.otherContext')}</p>}
        </TemplateModules>
        <p className="bw-hint">{translate('agentInstall.later')}</p>
        {failure !== null && (
          <ErrorBanner lead={`${translate('agentInstall.failed')}:`}>{failure}</ErrorBanner>
        )}
      </div>
    </Dialog>
  );
}
