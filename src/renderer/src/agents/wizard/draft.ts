/*
 * Keeps what the person enters in one flat draft and derives everything else from it without ever
 * changing it. `draftFrom` makes the first draft from the defaults and a prefill, the wizard then
 * replaces it with patched copies, and `newAgentOf` turns the last one into the request. On the
 * way, `lookOf` fills the gaps in the avatar and `scheduleModelOf` supplies the schedule both for
 * the request and for the sentences that describe it, so the two can't drift apart.
 */
import {
  type AgentLook,
  type CritterKind,
  critterColorOf,
  critterKindOf,
  critterSeedOf,
  lookIcon,
} from 'bolm-ui/critter/look';
import type { NewAgent, TriggerBody } from '@/lib/api/agents';
import type { Agent, AgentRuntime } from '@/lib/records/agents';
import { slugify } from '@/lib/slug';
import { translate } from '@/lib/texts/translate';
import type { NewAgentPrefill } from '@/store/types';
import { isExternalRuntime } from '@/ui/runtime-ack/runtime-ack';
import { buildScheduleCron, DEFAULT_SCHEDULE_MODEL, type ScheduleModel } from '../schedules/model';
import { defaultTimeZone } from '../schedules/triggers';

/**
 * The order matters: the wizard finds the next and the previous step by index. It also starts at
 * 'task' and creates the agent at 'summary', so these two must stay first and last.
 */
export const WIZARD_STEPS = ['task', 'name', 'ai', 'modules', 'extras', 'summary'] as const;
export type WizardStep = (typeof WIZARD_STEPS)[number];

/**
 * Shares the field `task` with the ids of the presets, so no preset may have this id.
 */
export const OWN_TASK = 'own';

/** The person's entries so far. */
export interface WizardDraft {
  /** The id of a preset, `own`, or empty. */
  task: string;
  job: string;
  instructions: string;
  /** The person's own texts, kept while a preset is selected. */
  own: { job: string; instructions: string };
  name: string;
  /** Determines the avatar; null to derive it from the name. */
  seed: string | null;
  kind: CritterKind | null;
  color: string | null;
  runtime: AgentRuntime;
  /** Whether the agent gets the workshop, its own environment. Only external runtimes use it. */
  workshop: boolean;
  modules: readonly string[];
  level: 'off' | 'view' | 'control';
  hasSchedule: boolean;
  freq: 'daily' | 'weekdays' | 'weekly';
  hour: number;
  minute: number;
  prompt: string;
}

export const WIZARD_DEFAULTS: Readonly<WizardDraft> = {
  task: '',
  job: '',
  instructions: '',
  own: { job: '', instructions: '' },
  name: '',
  seed: null,
  kind: null,
  color: null,
  runtime: 'zavi',
  workshop: true,
  modules: [],
  level: 'off',
  hasSchedule: false,
  freq: 'weekdays',
  hour: 8,
  minute: 0,
  prompt: '',
};

const RUNTIMES: readonly AgentRuntime[] = ['zavi', 'claude_code', 'codex'];

export function draftFrom(prefill: NewAgentPrefill = {}): WizardDraft {
  const { name = '', job = '', instructions = '', color = null, modules = [] } = prefill;
  // A missing or unknown runtime becomes 'zavi'.
  const runtime = RUNTIMES.find((each) => each === prefill.runtime) ?? 'zavi';
  // Prefilled texts count as the person's own task, so the draft has entries even if only the
  // instructions were given.
  const task = job || instructions ? OWN_TASK : '';
  // The copy is shallow: `own` is still the object in `WIZARD_DEFAULTS`, so replace it and don't
  // write into it.
  return { ...WIZARD_DEFAULTS, name, job, instructions, color, modules, runtime, task };
}

/**
 * The look, the runtime, the modules and the schedule don't count, so the wizard closes without a
 * question if only these were changed.
 */
export const hasEntries = ({ task, name, job }: WizardDraft): boolean =>
  Boolean(task || name.trim() || job.trim());

export function lookOf(draft: WizardDraft): AgentLook & { color: string } {
  // Without a chosen seed, the avatar changes as the name is typed. Kind and color fall back to
  // the same seed, so the three fit together.
  const seed = draft.seed ?? critterSeedOf(draft.name);
  return {
    seed,
    kind: draft.kind ?? critterKindOf(seed),
    color: draft.color ?? critterColorOf(seed),
  };
}

/** Returns what is wrong with a name. `own` is the agent that this wizard has already created: it may have the name. */
export function nameProblem(name: string, agents: readonly Agent[], own?: string): 'empty' | 'taken' | null {
  const slug = slugify(name);
  // A name can have visible characters and still give no slug. It counts as empty, since the agent
  // couldn't get a handle.
  if (!name.trim() || !slug) return 'empty';
  return agents.some((agent) => agent.id !== own && agent.slug.toLowerCase() === slug) ? 'taken' : null;
}

/**
 * `days` is fixed because the wizard offers 'weekly' with one day only, which the extras step
 * labels as Monday.
 */
export const scheduleModelOf = ({ freq, hour, minute }: WizardDraft): ScheduleModel => ({
  ...DEFAULT_SCHEDULE_MODEL,
  freq,
  hour,
  minute,
  days: [1],
});

/**
 * The prompt falls back from the person's text to the job and then to a general sentence. With a
 * prompt of two spaces and the job 'Plans posts', the schedule gets 'Plans posts'.
 */
const triggersOf = (draft: WizardDraft): TriggerBody[] =>
  draft.hasSchedule
    ? [
        {
          type: 'schedule',
          module_name: null,
          event_type: null,
          is_active: true,
          config: {
            cron: buildScheduleCron(scheduleModelOf(draft)),
            timezone: defaultTimeZone(),
            prompt: draft.prompt.trim() || draft.job.trim() || translate('wizard.schedDefault'),
          },
        },
      ]
    : [];

/** Builds the request that creates the agent. */
export function newAgentOf(draft: WizardDraft): NewAgent {
  const { seed, kind, color } = lookOf(draft);
  const triggers = triggersOf(draft);
  // Settings that don't apply are left out instead of sent as off: level 'off' gives no
  // `os_access`. An external runtime, however, sends `environment_access` even when it is false.
  return {
    name: draft.name.trim(),
    slug: slugify(draft.name),
    job: draft.job.trim(),
    instructions: draft.instructions.trim(),
    runtime: draft.runtime,
    avatar_color: color,
    icon: lookIcon(kind, seed),
    ...(isExternalRuntime(draft.runtime) && { environment_access: draft.workshop }),
    ...(draft.level !== 'off' && { os_access: draft.level }),
    ...(triggers.length > 0 && { triggers }),
  };
}
