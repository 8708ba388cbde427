/*
 * Keeps a list of instruction versions per agent in memory, filled from the demo data at the
 * start. A decision changes the stored version and the agent's row together, so that the row holds
 * the text now in force.
 */
import type { InstructionVersion } from '@/lib/api/agents';
import { demoVersions } from '../demo/instruction-versions';
import { notFound, ServiceError } from '../http/errors';
import type { AgentRow } from '../world/types';
import type { World } from '../world/world';

/**
 * Also serves as the list of permitted actions: one without an entry here ends in the same 404 as
 * an unknown version.
 */
const DECISIONS = { accept: 'accepted', reject: 'rejected', revert: 'reverted' } as const;

/** Manages the earlier and the proposed versions of agents' instructions. */
export class Instructions {
  private readonly versions = new Map<string, InstructionVersion[]>();

  constructor(private readonly world: World) {
    for (const [agent, versions] of Object.entries(demoVersions())) this.versions.set(agent, versions);
  }

  /** Returns the versions of an agent's instructions, newest first. */
  of = (agentId: string): InstructionVersion[] => this.versions.get(agentId) ?? [];

  decide(agent: AgentRow, versionId: string, action: string) {
    const status = DECISIONS[action as keyof typeof DECISIONS];
    const version = this.of(agent.id).find((one) => one.id === versionId);
    if (!status || !version) throw notFound('Version not found');
    // Proposed versions can be accepted or rejected, the others can be reverted. Accepting an
    // applied version compares false with false and is refused; reverting a proposed one compares
    // true with true.
    if ((version.status === 'proposed') === (action === 'revert')) {
      throw new ServiceError(409, 'already_decided', 'Already decided.');
    }
    if (action === 'reject') version.status = 'rejected';
    if (action === 'accept') {
      version.status = 'applied';
      // Has to be saved before the next line overwrites the agent's text, because a later revert
      // restores it from here.
      version.previous = agent.instructions ?? '';
      agent.instructions = version.instructions;
    }
    if (action === 'revert') {
      // A revert is recorded as a new version at the front of the list, and the reverted one stays
      // as it was. The stored status is therefore `applied`, while the caller receives `reverted`.
      const back: InstructionVersion = {
        id: this.world.id('iv'),
        status: 'applied',
        instructions: version.previous ?? '',
        previous: agent.instructions ?? '',
        reason: `revert:${version.id}`,
        author_type: 'user',
        created_at: this.world.now(),
      };
      this.versions.set(agent.id, [back, ...this.of(agent.id)]);
      agent.instructions = back.instructions;
    }
    return { instructions: agent.instructions ?? '', status };
  }
}
