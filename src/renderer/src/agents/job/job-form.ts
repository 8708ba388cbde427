import type { AgentPatch } from '@/lib/api/agents';
import type { AgentDetail } from '@/lib/records/agents';

export interface JobForm {
  job: string;
  instructions: string;
  when: string;
  /** The agent may change its own instructions. */
  self: boolean;
}

/** `job` is what the list of agents tells, for services whose record names none. */
export const jobFormOf = (detail: AgentDetail, job: string | null | undefined): JobForm => ({
  job: detail.job ?? job ?? detail.description ?? '',
  instructions: detail.instructions ?? '',
  when: detail.when_to_use ?? '',
  self: detail.self_edit === true,
});

/** What the service stores of each field. */
const STORED: { [Field in keyof JobForm]: (value: JobForm[Field]) => AgentPatch } = {
  job: (text) => ({ job: text.trim(), description: text.trim() }),
  instructions: (text) => ({ instructions: text.trim() }),
  when: (text) => ({ when_to_use: text.trim() }),
  self: (on) => ({ self_edit: on }),
};

/** Holds nothing that the person hasn't touched. */
export const savedBody = (edits: Partial<JobForm>): AgentPatch =>
  Object.assign(
    {},
    ...Object.entries(edits).map(([field, value]) => STORED[field as keyof JobForm](value as never)),
  );
