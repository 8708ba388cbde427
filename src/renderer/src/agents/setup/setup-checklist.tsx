/*
 * Shows how far the workspace is set up and leads to the place where each remaining step is done.
 * Two facts, about modules and privacy, have to be requested; the rest comes from the store, and
 * `setupSteps` combines both into an ordered list. A skeleton stands in until both requests have
 * been answered or have failed. Each step's button then runs its entry in `run`, which opens a
 * view, a settings page or the channel dialog.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { Skeleton } from 'bolm-ui/skeleton';
import { type ReactNode, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { findGuideAgent } from '@/store/agents/agents';
import { openDmWithAgent } from '@/store/conversations/channels';
import { openModulesView, openNewAgent } from '@/store/panels';
import { getApi, useStore } from '@/store/state';
import { leaveSettings } from '@/ui/leave-settings';
import { useOrgRole } from '@/ui/org-role';
import { SettingsCard, SettingsEmpty, SettingsLine, SettingsPageHead } from '@/ui/settings-rows';
import { useLoad } from '@/ui/use-load';
import { openSettings } from '@/ui/window-events';
import { type SetupLookups, type SetupStep, type SetupStepId, setupSteps } from './checklist-steps';
import './checklist-texts';
import './checklist.css';

const LOADING: SetupLookups = { module: 'loading', privacy: 'loading' };

/**
 * Requests both lookups side by side. Each moves from “loading” to true or false, or to null if
 * the answer can't be had.
 */
function useLookups(): SetupLookups {
  const { orgId, canAdmin } = useOrgRole();
  const [found, setFound] = useState(LOADING);
  // The key is made of the two values that the requests depend on.
  useLoad(`${orgId} ${canAdmin}`, async (isLatest) => {
    const api = getApi()!;
    // Makes the callback that stores one answer. An answer to an outdated load is dropped, for
    // example after a switch to another organisation. The update builds on the current value
    // because the lookups finish in either order, and neither may overwrite the other.
    const note = (name: keyof SetupLookups) => (value: boolean | null) => {
      if (isLatest()) setFound((now) => ({ ...now, [name]: value }));
    };
    // Turns a failed request into null. Without it, the lookup would stay at “loading” and the
    // skeleton would never go away.
    const unknown = () => null;
    setFound(LOADING);
    void api
      .listBolmModules()
      .then((modules) => modules.some((module) => module.connected), unknown)
      .then(note('module'));
    // Only an admin of an organisation asks for the privacy settings. For others, null runs
    // through the same chain below and ends as null. Settings count as done if they are enabled,
    // or if they were configured, even when that left them disabled.
    const privacy = orgId && canAdmin ? api.getPrivacySettings(orgId) : null;
    void Promise.resolve(privacy)
      .then((settings) => settings && (settings.enabled || settings.configured === true), unknown)
      .then(note('privacy'));
  });
  return found;
}

interface SetupChecklistStepProps {
  step: SetupStep;
  onRun: () => void;
}

/**
 * Only the step whose state is “next” gets an explanation and the primary button. Other unfinished
 * steps have a plain button, and finished ones a check mark.
 */
function SetupChecklistStep({ step: { id, state }, onRun }: SetupChecklistStepProps) {
  const done = state === 'done';
  return (
    <SettingsLine
      lead={
        <span className="setup-mark" data-done={done || undefined}>
          {done && <Icon name="check" size={12} />}
        </span>
      }
      title={translate(`setupList.${id}.title`)}
      sub={state === 'next' && translate(`setupList.${id}.sub`)}
      end={
        done ? (
          <span className="bw-sr">{translate('setupList.done')}</span>
        ) : (
          <Button size="sm" variant={state === 'next' ? 'primary' : 'ghost'} onClick={onRun}>
            {translate(`setupList.${id}.do`)}
          </Button>
        )
      }
    />
  );
}

/**
 * Expects at least one step, since the width divides by their number: one done out of four gives
 * 25%. The label of the bar keeps the count even when the visible text says that all is done.
 */
function Progress({ steps }: { steps: readonly SetupStep[] }) {
  const total = steps.length;
  const done = steps.filter((step) => step.state === 'done').length;
  const count = translate('setupList.progress', { done, total });
  return (
    <div className="setup-progress">
      <span>{done < total ? count : translate('setupList.allDone')}</span>
      <div role="progressbar" aria-label={count} aria-valuemin={0} aria-valuemax={total} aria-valuenow={done}>
        <span style={{ width: `${(100 * done) / total}%` }} />
      </div>
    </div>
  );
}

interface SetupChecklistSectionProps {
  /** Renders the dialog that creates a channel. */
  channelDialog: (onClose: () => void) => ReactNode;
}

/** Lists the steps that set up the workspace, with a button for each that isn't done. */
export function SetupChecklistSection({ channelDialog }: SetupChecklistSectionProps) {
  const lookups = useLookups();
  const [newChannel, setNewChannel] = useState(false);
  const agents = useStore((state) => state.agents);
  const channels = useStore((state) => state.channels);
  const humans = useStore((state) => state.humans);
  const contextOrgId = useStore((state) => state.contextOrgId);
  // Worked out on each render, so a step changes its state as soon as the store does, without a
  // new request.
  const steps = setupSteps({ agents, channels, humans, contextOrgId }, lookups);
  const guide = findGuideAgent(agents);
  const isLoading = Object.values(lookups).includes('loading');

  // The record type demands an entry for each step id, so a new step doesn't compile until it has
  // an action here.
  const run: Record<SetupStepId, () => void> = {
    // The new-agent panel opens through `leaveSettings`, unlike the steps that have their own
    // settings page.
    agent: () => leaveSettings(() => openNewAgent()),
    // Only organisations have a settings page for modules.
    module: () => (contextOrgId === null ? leaveSettings(openModulesView) : openSettings('modules')),
    channel: () => setNewChannel(true),
    team: () => openSettings('members'),
    privacy: () => openSettings('privacy'),
  };
  return (
    <>
      <SettingsPageHead title={translate('guide.settings')} sub={translate('setupList.sub')} />
      {isLoading ? (
        <Skeleton h={260} r={12} />
      ) : (
        <>
          <Progress steps={steps} />
          <SettingsCard>
            {steps.map((step) => (
              <SetupChecklistStep key={step.id} step={step} onRun={run[step.id]} />
            ))}
          </SettingsCard>
        </>
      )}
      {/* Shown only after the steps have loaded, because they would push this text down. */}
      {!isLoading && guide && (
        <SettingsEmpty
          action={translate('setupList.zaviOpen')}
          onAction={() => leaveSettings(() => void openDmWithAgent(guide.id))}
        >
          {translate('setupList.zavi')}
        </SettingsEmpty>
      )}
      {newChannel && channelDialog(() => setNewChannel(false))}
    </>
  );
}
