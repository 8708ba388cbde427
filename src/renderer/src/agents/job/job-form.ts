import type { AgentPatch } from '@/lib/api/agents';
import type { AgentDetail } from '@/lib/records/agents';

export interface JobForm {
  job: string;
  instructions: string;
  when: string;
  /** Whether the agent may change its own instructions. */
  self: boolean;
}

/** Returns the stored values of the form. `job` comes from the list of agents, in case the record has none. */
export const jobFormOf = (detail: AgentDetail, job: string | null | undefined): JobForm => ({
  job: detail.job ?? job ?? detail.description ?? '',
  instructions: detail.instructions ?? '',
  when: detail.when_to_use ?? '',
  self: detail.self_edit === true,
});

/** Converts each field of the form to the fields that the service stores. */
const STORED: { [Field in keyof JobForm]: (value: JobForm[Field]) => AgentPatch } = {
  job: (text) => ({ job: text.trim(), description: text.trim() }),
  instructions: (text) => ({ instructions: text.trim() }),
  when: (text) => ({ when_to_use: text.trim() }),
  self: (on) => ({ self_edit: on }),
};

/** Builds a request that contains only the edited fields. */
export const savedBody = (edits: Partial<JobForm>): AgentPatch =>
  Object.assign(
    {},
    ...Object.entries(edits).map(([field, value]) => STORED[field as keyof JobForm](value as never)),
  );
