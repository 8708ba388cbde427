import type { AgentPatch } from '@/lib/api/agents';
import type { AgentDetail } from '@/lib/records/agents';

export interface JobForm {
  job: string;
  instructions: string;
  when: string;
  /** The agent may change its own instructions. */
  self: boolean;
}

const FIELDS = ['job', 'instructions', 'when', 'self'] as const satisfies readonly (keyof JobForm)[];

/** `job` is what the list of agents tells, for services whose record names none. */
export const jobFormOf = (detail: AgentDetail, job: string | null | undefined): JobForm => ({
  job: detail.job ?? job ?? detail.description ?? '',
  instructions: detail.instructions ?? '',
  when: detail.when_to_use ?? '',
  self: detail.self_edit === true,
});

export const isSameForm = (a: JobForm, b: JobForm): boolean => FIELDS.every((field) => a[field] === b[field]);

export const trimmedForm = ({ job, instructions, when, self }: JobForm): JobForm => ({
  job: job.trim(),
  instructions: instructions.trim(),
  when: when.trim(),
  self,
});

export const savedBody = ({ job, instructions, when, self }: JobForm) =>
  ({
    job,
    description: job,
    instructions,
    when_to_use: when,
    self_edit: self,
  }) satisfies AgentPatch;

/** After a save: what was sent stands as it was sent, and what was typed meanwhile stays. */
export const settled = (now: JobForm, before: JobForm, sent: JobForm): JobForm => ({
  job: now.job === before.job ? sent.job : now.job,
  instructions: now.instructions === before.instructions ? sent.instructions : now.instructions,
  when: now.when === before.when ? sent.when : now.when,
  self: now.self,
});
