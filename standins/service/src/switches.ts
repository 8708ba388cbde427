import { z } from 'zod';

const rule = z.object({
  /** The path without its query; `*` stands for anything. */
  path: z.string().min(1),
  method: z.string().optional(),
  /** Only requests of this context: an organisation's id, or "personal". */
  org: z.string().optional(),
  /** Waits before the request does anything, in ms. */
  delay: z.number().min(0).optional(),
  /** The request takes effect at once and only its answer comes later, in ms. */
  late: z.number().min(0).optional(),
  /** In place of a time: waits until `letGo`, before the request does anything or only with its answer. */
  held: z.enum(['request', 'answer']).optional(),
  /** Answers with this failure in place of doing anything. */
  fail: z
    .object({ status: z.number().int().min(400).max(599), html: z.string().optional(), body: z.unknown() })
    .partial({ body: true })
    .optional(),
  /** Ends after so many requests. */
  times: z.number().int().positive().optional(),
});

export const switchesSchema = z
  .object({
    /** Forgets everything that was set before. */
    reset: z.boolean(),
    rules: z.array(rule),
    /** Nothing answers any more, as if the machine were gone. */
    dead: z.boolean(),
    /**
     * "early" refuses new live sockets before they open. A code accepts them and closes them at once with it.
     * Null accepts them again.
     */
    refuseSockets: z.union([z.literal('early'), z.number().int().min(1000).max(4999)]).nullable(),
    /** No context is open to anyone: 403 `org_forbidden` wherever a request names one, 4403 for live sockets. */
    refuseOrgs: z.boolean(),
    /** Ends the open live sockets: hard (true), or with a close code. */
    cutSockets: z.union([z.boolean(), z.number().int().min(1000).max(4999)]),
  })
  .partial();

type SwitchRule = z.output<typeof rule>;
export type SwitchChange = z.output<typeof switchesSchema>;

const literal = (text: string) => text.replace(/[.+?^${}()|[\]\\]/g, '\\$&');

/** Makes the service unkind on demand: `switches.set` in the same process, POST `/_standin/switches` from others. */
export class Switches {
  rules: SwitchRule[] = [];
  dead = false;
  refuseSockets: number | 'early' | null = null;
  refuseOrgs = false;
  #held: (() => void)[] = [];

  constructor(private readonly cut: (code: number | null) => void) {}

  set(change: SwitchChange) {
    if (change.reset) {
      this.letGo();
      this.rules = [];
      this.dead = false;
      this.refuseSockets = null;
      this.refuseOrgs = false;
    }
    if (change.rules) this.rules = change.rules.map((entry) => ({ ...entry }));
    if (change.dead !== undefined) this.dead = change.dead;
    if (change.refuseSockets !== undefined) this.refuseSockets = change.refuseSockets;
    if (change.refuseOrgs !== undefined) this.refuseOrgs = change.refuseOrgs;
    if (change.cutSockets !== undefined && change.cutSockets !== false) {
      this.cut(change.cutSockets === true ? null : change.cutSockets);
    }
    if (change.dead) this.cut(null);
  }

  reset() {
    this.set({ reset: true });
  }

  /** Done with the next `letGo`. */
  hold(): Promise<void> {
    return new Promise((done) => this.#held.push(done));
  }

  letGo(): void {
    for (const done of this.#held.splice(0)) done();
  }

  /** The first rule for this request; a counted rule is used up by it. */
  take(method: string, path: string, org: string): SwitchRule | null {
    const found = this.rules.find(
      (entry) =>
        (!entry.method || entry.method === method) &&
        (!entry.org || entry.org === org) &&
        new RegExp(`^${entry.path.split('*').map(literal).join('.*')}$`).test(path),
    );
    if (!found) return null;
    if (found.times !== undefined) {
      found.times -= 1;
      if (found.times <= 0) this.rules = this.rules.filter((entry) => entry !== found);
    }
    return found;
  }
}
