import { isRecord, isText } from 'bolm-ui/fields';
import type { IconName } from 'bolm-ui/icon-names';

/** A person's progress towards their first agent in one context. */
export interface OnboardingState {
  step: string;
  task?: string;
  /** The agent's name as typed by the person. Without it, the task suggests one. */
  name?: string;
  /** The index of the agent's colour in `critterColors`. */
  color?: number;
  ownText?: string;
  /** The seed of the agent's icon. It identifies the agent if the response to its creation gets lost. */
  seed?: string;
  /** Set once the agent exists. */
  agentId?: string;
  /** The agent's fields as last sent to the service, in JSON. */
  made?: string;
  /** Whether the person has said if they work alone or in a team. */
  orgDone?: boolean;
  paused?: boolean;
}

export const FIRST_STATE: OnboardingState = { step: 'task' };

const TASK_IDS = ['mail', 'errors', 'invoices', 'social', 'research', 'own'] as const;
export type TaskId = (typeof TASK_IDS)[number];

interface OnboardingTask {
  id: TaskId;
  icon: IconName;
  color: number;
  /** The modules that are useful for the task. One of them is enough. */
  modules: readonly ('gmail' | 'outlook' | 'imap' | 'sentry' | 'github')[];
}

export const ONBOARDING_TASKS: readonly OnboardingTask[] = [
  { id: 'mail', icon: 'mail', color: 4, modules: ['gmail', 'outlook', 'imap'] },
  { id: 'errors', icon: 'alert', color: 5, modules: ['sentry', 'github'] },
  { id: 'invoices', icon: 'file', color: 0, modules: ['gmail', 'outlook'] },
  { id: 'social', icon: 'share', color: 7, modules: [] },
  { id: 'research', icon: 'search', color: 6, modules: [] },
  { id: 'own', icon: 'edit', color: 3, modules: [] },
];
const USUAL_COLOR = 4;

export const taskOf = (state: OnboardingState): OnboardingTask | undefined =>
  ONBOARDING_TASKS.find((task) => task.id === state.task);

export const colorIndexOf = (state: OnboardingState): number =>
  state.color ?? taskOf(state)?.color ?? USUAL_COLOR;

export const ONBOARDING_PROGRESS_STEPS = ['task', 'cat', 'module', 'first'] as const;

/** Leaves out the module step if the task needs no module. */
function onboardingSteps(state: OnboardingState): readonly string[] {
  const needsModule = taskOf(state)?.modules.length !== 0;
  return needsModule
    ? ONBOARDING_PROGRESS_STEPS
    : ONBOARDING_PROGRESS_STEPS.filter((step) => step !== 'module');
}

export function nextOnboardingStep(state: OnboardingState): string {
  const steps = onboardingSteps(state);
  const at = steps.indexOf(state.step);
  return (at >= 0 && steps[at + 1]) || 'done';
}

export function previousOnboardingStep(state: OnboardingState): string | undefined {
  const steps = onboardingSteps(state);
  return steps[steps.indexOf(state.step) - 1];
}

/** Returns the number of completed steps. A step that the task skips counts as completed. */
export function onboardingProgress({ step }: OnboardingState): number {
  if (step === 'done') return ONBOARDING_PROGRESS_STEPS.length;
  return Math.max(0, (ONBOARDING_PROGRESS_STEPS as readonly string[]).indexOf(step));
}

export function parseOnboardingState(stored: string | null): OnboardingState | null {
  try {
    const state: unknown = JSON.parse(stored ?? 'null');
    return isRecord(state) && isText(state.step) ? (state as unknown as OnboardingState) : null;
  } catch {
    return null;
  }
}

/** The onboarding begins in a context without agents (the guide doesn't count). It then stays active until its end. */
export function onboardingActive(state: OnboardingState | null, agents: number): boolean {
  return state ? state.step !== 'done' : agents === 0;
}

const FREE_MAIL =
  /^(?:(?:gmail|googlemail|outlook|hotmail|live|icloud|me|gmx|web|yahoo|proton|protonmail|t-online|posteo|mailbox|aol|btinternet)\.|sky\.com$)/;

/** Returns the domain of an email address, or an empty string for a provider of private mailboxes. */
export function companyMailDomain(email: string): string {
  const domain = email.split('@')[1]?.toLowerCase() ?? '';
  return FREE_MAIL.test(domain) ? '' : domain;
}
