/*
 * Runs the wizard: it holds the draft and the current step, and gives each step the same draft and
 * `change`. Enter and the buttons lead to `next` and `back`; on the last step `next` calls
 * `finish`, which creates the agent through `useCreate`. The wizard also registers itself as a
 * form with unsaved entries, so that a view that wants its place has to ask first and gets its
 * answer through the dialog for discarding.
 */
import { Button } from 'bolm-ui/button';
import { Kbd } from 'bolm-ui/kbd';
import { type RefObject, useEffect, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { isFieldInUse } from '@/lib/writing';
import { loadClaudeStatus, loadCodexStatus } from '@/store/agents/runtimes';
import { closeAgentColumn } from '@/store/panels';
import { openColumnForm } from '@/store/place/column-form';
import { useHoldForEdits } from '@/store/session/session-end';
import { useStore } from '@/store/state';
import type { NewAgentPrefill } from '@/store/types';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { focusAtEnd } from '@/ui/focus-at-end';
import { useOrgRole } from '@/ui/org-role';
import { PaneSheet } from '@/ui/pane-rows';
import { RuntimeAckDialog } from '@/ui/runtime-ack/runtime-ack-dialog';
import { translateRich } from '@/ui/translate-rich';
import { AgentPaneScroll } from '../column/pane';
import { AiStep } from './ai-step';
import type { Creation } from './create-agent';
import { draftFrom, hasEntries, nameProblem, WIZARD_STEPS, type WizardDraft, type WizardStep } from './draft';
import { ExtrasStep } from './extras-step';
import { ModulesStep } from './modules-step';
import { NameStep } from './name-step';
import { loadWizardModules, type OfferedModule } from './offered-modules';
import { SummaryStep } from './summary-step';
import { TaskStep } from './task-step';
import { useCreate } from './use-create';
import { useWizardKeys } from './use-wizard-keys';
import './texts';
import '../column/column.css';
import './wizard.css';

/** How long to wait before a field gets the focus. An earlier focus would disturb the page's animation. */
const FOCUS_MS = 40;

/**
 * Returns null until the list has loaded.
 */
function useOfferedModules(): readonly OfferedModule[] | null {
  const [modules, setModules] = useState<readonly OfferedModule[] | null>(null);
  useEffect(() => {
    // A failure counts as an empty list. Otherwise the modules step would show that it is loading
    // forever.
    void loadWizardModules().then(setModules, () => setModules([]));
  }, []);
  return modules;
}

/** Focuses the new step, so that screen readers read its name, and then its first text field. */
function useFocusOnStep(column: RefObject<HTMLElement | null>, step: WizardStep): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs whenever the step changes
  useEffect(() => {
    // The wizard may have loaded slowly. Don't interrupt a person who has begun to write elsewhere.
    if (isFieldInUse() && !column.current?.contains(document.activeElement)) return;
    // Looked up anew for each step, because the section has the step as its key and React replaces
    // the element.
    const body = column.current?.querySelector<HTMLElement>('.ap-body');
    // The section can take the focus only because of its `tabIndex` of -1.
    body?.focus({ preventScroll: true });
    const timer = setTimeout(() => {
      // Takes only inputs without a `type` attribute and text areas, so that the focus doesn't
      // land on other kinds of input.
      const field = body?.querySelector<HTMLInputElement | HTMLTextAreaElement>('input:not([type]),textarea');
      if (field) focusAtEnd(field);
    }, FOCUS_MS);
    // If the step changes within the delay, the old timer must not pull the focus into a field
    // that is gone.
    return () => clearTimeout(timer);
  }, [step]);
}

/**
 * The step and the direction change together, so the page never renders a new step with the
 * direction of the last move.
 */
interface Place {
  step: WizardStep;
  direction: 'forward' | 'back';
}

/** The wizard that creates an agent in six steps. */
export function NewAgentWizard({ prefill }: { prefill?: NewAgentPrefill }) {
  // The prefill is read only once. A different one later doesn't change a draft in progress.
  const [draft, setDraft] = useState(() => draftFrom(prefill));
  const [{ step, direction }, setPlace] = useState<Place>({ step: 'task', direction: 'forward' });
  const [discarding, setDiscarding] = useState(false);
  /** Each attempt to create the agent notes its progress here for the next one. */
  const [creation] = useState<Creation>({});
  // Loaded here and not in the modules step, so the list is ready early, survives a change of step
  // and gives the summary its names.
  const modules = useOfferedModules();
  const agents = useStore((state) => state.agents);
  const { orgId, role } = useOrgRole();
  const orgName = useStore(({ orgs }) => orgs.find((org) => org.id === orgId)?.name);
  useEffect(() => {
    void loadClaudeStatus();
    void loadCodexStatus();
  }, []);

  const { create, discard, creating, failure, unconfirmed, setUnconfirmed } = useCreate({
    draft,
    creation,
    asking: discarding,
    setup: prefill?.setup,
  });
  // Once the creation is marked as accepted or lost, the agent may be in the list under this very
  // name. Comparing with an empty list keeps the wizard from calling its own name taken; an empty
  // name is still a problem.
  const problem = nameProblem(draft.name, creation.accepted || creation.lost ? [] : agents, creation.agentId);
  // Counts from 0: on 'ai' it is 2, so the title says 3 of 6 and three marks are lit.
  const at = WIZARD_STEPS.indexOf(step);
  const total = WIZARD_STEPS.length;

  // Merges into the latest draft, so two changes in a row both take effect. The merge is shallow:
  // a patch with `own` must contain both of its texts.
  const change = (patch: Partial<WizardDraft>) => setDraft((now) => ({ ...now, ...patch }));
  // Don't go back while the agent is being created: it wouldn't get the changes.
  const goBackTo = (earlier: WizardStep) => creating || setPlace({ step: earlier, direction: 'back' });
  // The name is checked again because the list of agents can change after the name step. The
  // button is disabled then, but Enter and the retry button still get here and lead back to the
  // name.
  const finish = () => {
    if (problem) goBackTo('name');
    else void create();
  };
  const next = () => {
    // Only the name can hold the person up. The index `at + 1` exists because the last step has
    // been handled before.
    if (step === 'summary') finish();
    else if (step !== 'name' || !problem) setPlace({ step: WIZARD_STEPS[at + 1]!, direction: 'forward' });
  };
  /** Callbacks of a view that wants to replace the wizard: `go` if the person discards the agent, otherwise `stay`. */
  const wanted = useRef<{ go?: () => void; stay?: () => void }>(undefined);
  // A ref, so that `hasEdits` sees the change at once. The draft keeps its entries after it is
  // discarded, and state would take effect only with the next render.
  const isDiscarded = useRef(false);
  // Called without callbacks when the person closes the wizard, and with them when another view
  // wants its place. A newer request replaces the callbacks of an earlier one.
  const askFor = (go?: () => void, stay?: () => void) => {
    wanted.current = { go, stay };
    setDiscarding(true);
  };
  // Has no dependency list on purpose: it registers again after every render, so `hasEdits` looks
  // at the current draft and not at the first one.
  useEffect(() => openColumnForm({ hasEdits: () => !isDiscarded.current && hasEntries(draft), ask: askFor }));
  useHoldForEdits(hasEntries(draft));
  const close = () => (hasEntries(draft) ? askFor() : closeAgentColumn());
  // On the first step, going back means closing, which asks first if there are entries.
  const back = () => (at > 0 ? goBackTo(WIZARD_STEPS[at - 1]!) : close());

  const column = useRef<HTMLElement>(null);
  useFocusOnStep(column, step);
  useWizardKeys(column, { onBack: back, onNext: next, listens: step === 'task' });

  const typedName = draft.name.trim();
  // `name` is never empty, so the steps can put it into a sentence. Where the fallback needs
  // another word, the code below uses `typedName`.
  const props = { draft, change, name: typedName || translate('ac.new.he') };
  // Functions, so that only the current step's element is built.
  const page = {
    task: () => <TaskStep {...props} />,
    name: () => <NameStep {...props} taken={problem === 'taken'} />,
    ai: () => <AiStep {...props} />,
    modules: () => <ModulesStep {...props} modules={modules} />,
    extras: () => <ExtrasStep {...props} />,
    summary: () => (
      <SummaryStep
        {...props}
        modules={modules}
        creating={creating}
        failure={failure}
        onRetry={finish}
        onOpen={goBackTo}
      />
    ),
  }[step];
  const isLast = step === 'summary';

  return (
    <section ref={column} className="agent-col" aria-label={translate('newAgent.title')}>
      <PaneSheet
        title={
          <>
            {translate('newAgent.title')}{' '}
            <span className="wiz-count" id="wiz-count">
              {translate('ac.new.stepOf', { n: at + 1, total })}
            </span>
          </>
        }
        backLabel={translate('ac.backEsc')}
        onBack={at > 0 ? back : undefined}
        onClose={close}
      >
        <div className="wiz-marks" aria-hidden="true">
          {WIZARD_STEPS.map((each, index) => (
            <span key={each} data-on={index <= at || undefined} />
          ))}
        </div>
        <section
          className="ap-body"
          tabIndex={-1}
          aria-labelledby="wiz-count wiz-question"
          data-from={direction}
          key={step}
        >
          <AgentPaneScroll
            bar={
              <footer className="ap-bar">
                <span />
                {!isLast && step !== 'name' && (
                  <Button variant="ghost" onClick={next}>
                    {translate('ac.new.skip')}
                  </Button>
                )}
                <Button
                  className="wiz-next"
                  variant="primary"
                  loading={creating}
                  disabled={(isLast || step === 'name') && problem !== null}
                  onClick={next}
                >
                  {isLast ? (
                    creating ? (
                      translate('wizard.creating')
                    ) : (
                      <span className="wiz-create">
                        {translateRich('ac.new.create', { name: typedName || translate('ac.new.agent') })}
                      </span>
                    )
                  ) : (
                    translate('wizard.next')
                  )}
                  {!creating && <Kbd>↵</Kbd>}
                </Button>
              </footer>
            }
          >
            {page()}
          </AgentPaneScroll>
        </section>
      </PaneSheet>
      {discarding && (
        <ConfirmDialog
          mark="edit"
          title={
            typedName
              ? translate('ac.new.discardTitle', { name: typedName })
              : translate('ac.new.discardUnnamed')
          }
          confirm={translate('ac.discard')}
          cancel={translate('ac.new.keepEditing')}
          onClose={() => {
            setDiscarding(false);
            // Tells the waiting view, if there is one, that the wizard stays.
            wanted.current?.stay?.();
          }}
          onConfirm={() => {
            // Must come before `go`: the view that takes over may ask for edits again, and the
            // draft still has them.
            isDiscarded.current = true;
            discard();
            wanted.current?.go?.();
          }}
        >
          {translate('ac.new.discardText', { name: typedName || translate('ac.new.theAgent') })}
        </ConfirmDialog>
      )}
      {unconfirmed && orgId && (
        <RuntimeAckDialog
          orgId={orgId}
          orgName={orgName}
          role={role}
          runtime={unconfirmed}
          mode="create"
          onClose={() => setUnconfirmed(null)}
          onAcknowledged={() => {
            // Cleared before the new attempt, so that it can't wipe out what that attempt reports.
            setUnconfirmed(null);
            void create();
          }}
        />
      )}
    </section>
  );
}
