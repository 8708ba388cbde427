import type { Live } from '../live';

interface VoiceCall {
  id: string;
  userId: string;
  place: { kind: string; channel_id: string; thread_root_id?: string };
  deviceId: string | null;
  heartbeats: number;
  over: 'ended' | 'taken' | null;
}

/** Manages voice calls. Each person has at most one at a time, on one device. */
export class VoiceCalls {
  readonly all: VoiceCall[] = [];

  constructor(private readonly live: Live) {}

  start(call: Pick<VoiceCall, 'userId' | 'place' | 'deviceId'>): VoiceCall {
    this.takeOver(call.userId);
    const started = { ...call, id: `call-${this.all.length + 1}`, heartbeats: 0, over: null };
    this.all.push(started);
    return started;
  }

  /** Ends the person's current call, as if they had continued it on another device. */
  takeOver(userId: string): void {
    for (const call of this.all) {
      if (call.userId !== userId || call.over) continue;
      call.over = 'taken';
      this.live.toUser(userId, 'voice.call.ended', { call_id: call.id, reason: 'taken_over' });
    }
  }
}
