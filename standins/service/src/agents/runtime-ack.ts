/*
 * Records per organization who agreed to outside runtimes and when, and blocks such runtimes until
 * then. `give` and `take` change the record, `view` shows it along with the text, and `require`
 * throws if the agreement is needed but absent. The record lives in memory.
 */
import type { RuntimeAck } from '@/lib/api/organisations';
import { ServiceError } from '../http/errors';
import type { OrgRow, User } from '../world/types';

/**
 * Changing this text calls for a higher `version`, since `give` can recognize an outdated text by
 * that number alone.
 */
const TEXT = {
  de: 'Agents mit Claude Code oder Codex schicken Nachrichten, Dateien und Ergebnisse dieser Organisation über das persönliche Abo eines Mitglieds an Anthropic oder OpenAI in den USA. Für deren Verarbeitung gelten die Bedingungen dieses Abos.',
  en: 'Agents with Claude Code or Codex send messages, files and results of this organization to Anthropic or OpenAI in the USA through a member’s personal subscription. The terms of that subscription apply to how they are processed.',
};

/** Which organisations have confirmed that their agents may think outside the service. */
export class RuntimeAcks {
  private readonly given = new Map<string, { at: string; by: User }>();
  /** A new text has to be confirmed anew. */
  version = 2;

  view(org: OrgRow, user: User): RuntimeAck {
    const given = this.given.get(org.id);
    return {
      can_acknowledge: org.members.get(user.id) !== 'member',
      acknowledged: given !== undefined,
      acknowledged_at: given?.at ?? null,
      acknowledged_by: given
        ? { name: `${given.by.firstName} ${given.by.lastName}`, email: given.by.email }
        : null,
      version: this.version,
      text: TEXT,
    };
  }

  /**
   * The strict comparison also refuses the string "2" for the number 2. Confirming again replaces
   * the earlier person and time.
   */
  give(org: OrgRow, by: User, version: unknown, at: string): void {
    if (version !== this.version) throw new ServiceError(409, 'runtime_ack_version', 'The text has changed.');
    this.given.set(org.id, { at, by });
  }

  /**
   * Withdraws the confirmation. Returns false if there was none, so a second call in a row gives
   * false.
   */
  take = (org: OrgRow): boolean => this.given.delete(org.id);

  /** Refuses an agent that would think with an outside runtime before its organisation agreed. */
  require(orgId: string | null, runtime: string | undefined): void {
    // Passes without an organization, without a runtime, for `zavi`, or after a confirmation. For
    // an unconfirmed organization, `codex` ends in the 409 below.
    if (orgId === null || !runtime || runtime === 'zavi' || this.given.has(orgId)) return;
    throw new ServiceError(
      409,
      'runtime_ack_required',
      'An owner or admin has to confirm this runtime for the organization first.',
      { runtime },
    );
  }
}
