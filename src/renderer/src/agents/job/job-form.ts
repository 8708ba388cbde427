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

/** What the service stores of the edits, and nothing that the person hasn't touched. */
export function savedBody({ job, instructions, when, self }: Partial<JobForm>): AgentPatch {
  const [what, how, who] = [job, instructions, when].map((text) => text?.trim());
  return {
    ...(what !== undefined && { job: what, description: what }),
    ...(how !== undefined && { instructions: how }),
    ...(who !== undefined && { when_to_use: who }),
    ...(self !== undefined && { self_edit: self }),
  };
}
