import { z } from 'zod';

const rule = z.object({
  /** The path without its query. `*` matches any text. */
  path: z.string().min(1),
  method: z.string().optional(),
  /** Limits the rule to requests in this context: an organisation's id, or "personal". */
  org: z.string().optional(),
  /** Delays the request before it takes effect, in ms. */
  delay: z.number().min(0).optional(),
  /** Delays only the response, in ms. The request takes effect immediately. */
  late: z.number().min(0).optional(),
  /** Like `delay` ("request") or `late` ("answer"), but waits until `letGo` is called. */
  held: z.enum(['request', 'answer']).optional(),
  /** Responds with this error. The request has no effect. */
  fail: z
    .object({ status: z.number().int().min(400).max(599), html: z.string().optional(), body: z.unknown() })
    .partial({ body: true })
    .optional(),
  /** The number of requests after which the rule ends. */
  times: z.number().int().positive().optional(),
});

export const switchesSchema = z
  .object({
    /** Removes all earlier rules and switches before the new ones apply. */
    reset: z.boolean(),
    rules: z.array(rule),
    /** Drops all connections, as if the service were down. */
    dead: z.boolean(),
    /**
     * "early" refuses new live sockets before they open. A close code lets them open and then closes them with it.
     * Null accepts them again.
     */
    refuseSockets: z.union([z.literal('early'), z.number().int().min(1000).max(4999)]).nullable(),
    /** Refuses all contexts: requests that name one get 403 `org_forbidden`, and live sockets are closed with 4403. */
    refuseOrgs: z.boolean(),
    /** Closes the open live sockets with this code. `true` drops the connections, as when the network fails. */
    cutSockets: z.union([z.boolean(), z.number().int().min(1000).max(4999)]),
  })
  .partial();

type SwitchRule = z.output<typeof rule>;
export type SwitchChange = z.output<typeof switchesSchema>;

const literal = (text: string) => text.replace(/[.+?^${}()|[\]\\]/g, '\\$&');

/** Simulates failures of the service. Other processes can set them with POST `/_standin/switches`. */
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

  /** Waits until `letGo` is called. */
  hold(): Promise<void> {
    return new Promise((done) => this.#held.push(done));
  }

  letGo(): void {
    for (const done of this.#held.splice(0)) done();
  }

  /** Returns the first rule that matches a request, and counts the request for rules with `times`. */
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
