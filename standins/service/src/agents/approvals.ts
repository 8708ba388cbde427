import type { Conversations } from '../world/conversations';
import type { AgentRow, ChannelRow, Message } from '../world/types';
import type { World } from '../world/world';

export interface ApprovalRequest {
  agent: AgentRow;
  channel: ChannelRow;
  threadRootId?: string | null;
  /** The person who has to decide. Without one, anybody may decide. */
  userId?: string;
  tool?: string;
  summary: string;
  deviceName?: string;
  /** The number of seconds after which the request expires. */
  seconds?: number;
}

type Outcome = 'approved' | 'denied' | 'expired';

/** Manages the cards on which agents ask for permission. Each expires after its own time. */
export class Approvals {
  private readonly open = new Map<string, { timer: NodeJS.Timeout; end: (outcome: Outcome) => void }>();

  constructor(
    private readonly world: World,
    private readonly talk: Conversations,
  ) {}

  ask(request: ApprovalRequest): { message: Message; outcome: Promise<Outcome> } {
    const seconds = request.seconds ?? 120;
    const message = this.talk.say({
      channel: request.channel,
      threadRootId: request.threadRootId,
      author: this.world.author(null),
      content: request.summary,
      meta: {
        kind: 'os_approval',
        state: 'pending',
        expires_at: new Date(Date.now() + seconds * 1000).toISOString(),
        agent_id: request.agent.id,
        tool: request.tool ?? 'os_screenshot',
        summary: request.summary,
        device_name: request.deviceName ?? 'MacBook',
        user_id: request.userId,
      },
    });
    const outcome = new Promise<Outcome>((resolve) => {
      const timer = setTimeout(() => this.settle(message.id, 'expired', {}), seconds * 1000);
      this.open.set(message.id, { timer, end: resolve });
    });
    return { message, outcome };
  }

  /** Decides a request. Returns false if it was already decided or has expired. */
  decide(id: string, allow: boolean, device: string): boolean {
    return this.settle(id, allow ? 'approved' : 'denied', { decided_on: device });
  }

  /** Lets a request expire early, because its answer is no longer needed. */
  withdraw(id: string) {
    this.settle(id, 'expired', {});
  }

  private settle(id: string, state: Outcome, extra: { decided_on?: string }): boolean {
    const entry = this.open.get(id);
    const message = this.world.messageById.get(id);
    if (!entry || !message) return false;
    this.open.delete(id);
    clearTimeout(entry.timer);
    this.talk.updateMeta(message, { state, decided_at: this.world.now(), ...extra });
    entry.end(state);
    return true;
  }

  close() {
    for (const { timer } of this.open.values()) clearTimeout(timer);
    this.open.clear();
  }
}
