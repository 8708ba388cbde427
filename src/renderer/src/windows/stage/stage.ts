import type {
  OnscreenBridge,
  StageAgent,
  StageCommand,
  StageEvents,
  StageSurroundings,
} from '@shared/ipc/kinds/stage';
import { recordOf, textOrNumber } from 'bolm-ui/fields';
import { readElement, type ScreenElement } from './elements';

const MOST_OF_ONE = 4;
const MOST = 6;
/** How long an answered question stays, so that the person sees which answer they chose. */
const CHOSEN_MS = 700;
const ASIDE_MS = 2500;
const SOONEST_MS = 50;
const SECOND_MS = 1000;

export interface StageItem {
  /** Contains the agent's id and the element's, because two agents may use the same element id. */
  key: string;
  el: ScreenElement;
  agent: StageAgent;
  /** The number of the command that added the element. A question replies to that command when it ends. */
  seq: number;
  chosen: string | null;
}

export interface StageState {
  /** In the order in which they were added. Later elements are on top. */
  items: readonly StageItem[];
  around: StageSurroundings;
  /** The keys of elements that are hidden for a moment, because an agent uses the mouse there. */
  aside: ReadonlySet<string>;
  now: number;
}

type Reporter = Pick<OnscreenBridge, 'reply' | 'hidden'>;

/** Returns whether an element is hidden for now. It keeps its place. */
export const isAside = ({ aside, around }: StageState, { key }: StageItem): boolean =>
  around.asking || aside.has(key);

/** Holds the elements that agents show. Every command gets one reply, but a question's is only sent when it ends. */
export class Stage {
  state: StageState = {
    items: [],
    around: {
      size: { width: innerWidth, height: innerHeight },
      capsule: null,
      reserved: [],
      asking: false,
      locale: 'de',
      platform: '',
    },
    aside: new Set(),
    now: Date.now(),
  };
  #shown: StageItem[] = [];
  #timer: ReturnType<typeof setTimeout> | undefined;
  readonly #listeners = new Set<() => void>();

  constructor(private readonly bridge: Reporter) {}

  subscribe = (listener: () => void) => {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  };
  snapshot = () => this.state;

  command(command: StageCommand): void {
    const { seq, size, capsule, reserved, asking, locale, platform } = command;
    this.surround({ size, capsule, reserved, asking, locale, platform });
    this.#letTimePass();
    const answer = this.#carryOut(command);
    if (answer) this.bridge.reply({ seq, ...answer });
  }

  surround = (around: StageSurroundings): void => this.#change({ around });

  /** Carries out an agent's command. Returns the reply, or null if it is sent later. */
  #carryOut({
    seq,
    agent,
    waitMs,
    size,
    ...command
  }: StageCommand): { result: object } | { error: string } | null {
    const args = recordOf(command.args);
    if (args.op === 'clear') {
      this.#end(({ el }) => el.agentId === agent.id, 'cleared');
      return { result: { ok: true } };
    }
    if (args.op === 'remove') {
      const key = `${agent.id}:${textOrNumber(args.id)}`;
      return { result: { ok: true, removed: this.#end((item) => item.key === key, 'removed') } };
    }
    const el = readElement(args, { agentId: agent.id, size, now: Date.now(), waitMs });
    const refusal = el
      ? this.#refusal(el)
      : 'could not show this element (outside the screen or missing fields).';
    if (!el || refusal) return { error: `os_screen_ui: ${refusal}` };
    this.#show({ key: keyOf(el), el, agent, seq, chosen: null });
    return null;
  }

  #refusal(el: ScreenElement): string | null {
    const others = this.state.items.filter(({ key }) => key !== keyOf(el)).map((item) => item.el);
    if (others.filter(({ agentId }) => agentId === el.agentId).length >= MOST_OF_ONE)
      return `You already show ${MOST_OF_ONE} elements. Remove one (op remove) or update an existing id.`;
    if (others.length >= MOST)
      return `The screen already shows ${MOST} elements from agents. Try again later or continue without.`;
    if (el.kind === 'ask' && others.some(({ kind }) => kind === 'ask'))
      return 'Another question is already waiting for the user. Wait for its answer.';
    return null;
  }

  #show(item: StageItem): void {
    const { items } = this.state;
    const old = items.find(({ key }) => key === item.key);
    if (old) this.#conclude(old, 'replaced');
    if (item.el.kind !== 'ask') this.#shown.push(item);
    this.#change({ items: old ? items.map((each) => (each === old ? item : each)) : [...items, item] });
  }

  /** Returns the elements added since the last call. Their commands get a reply once the page has placed them. */
  takeShown = (): StageItem[] => this.#shown.splice(0);

  answer(item: StageItem, answer: string): void {
    // The question was already answered, or it ended just before the click.
    if (item.chosen !== null || !this.state.items.includes(item)) return;
    this.bridge.reply({ seq: item.seq, result: { answer, by: 'user' } });
    const answered = { ...item, chosen: answer };
    this.#change({ items: this.state.items.map((each) => (each === item ? answered : each)) });
    // Compares the items themselves, because another element with the same key may have replaced this one.
    setTimeout(() => this.#end((each) => each === answered, 'answered'), CHOSEN_MS);
  }

  dismiss = (item: StageItem): void => void this.#end((each) => each === item, 'dismissed');

  clear = ({ agentId, reason }: StageEvents['onscreen:clear'][0]): void =>
    void this.#end(({ el }) => agentId === null || el.agentId === agentId, reason);

  hideAll = ({ reason }: StageEvents['onscreen:hide-all'][0]): void => {
    const agents = agentsOf(this.state.items);
    if (agents.length > 0) this.bridge.hidden(agents);
    this.#end(() => true, reason);
  };

  dodge(keys: readonly string[]): void {
    if (keys.length === 0) return;
    this.#change({ aside: new Set([...this.state.aside, ...keys]) });
    setTimeout(() => {
      const aside = new Set(this.state.aside);
      for (const key of keys) aside.delete(key);
      this.#change({ aside });
    }, ASIDE_MS);
  }

  #end(matches: (item: StageItem) => boolean, reason: string): boolean {
    const ending = this.state.items.filter(matches);
    if (ending.length === 0) return false;
    for (const item of ending) this.#conclude(item, reason);
    this.#change({ items: this.state.items.filter((item) => !ending.includes(item)) });
    return true;
  }

  #conclude({ el, seq, chosen }: StageItem, reason: string): void {
    if (el.kind === 'ask' && chosen === null) this.bridge.reply({ seq, result: { answer: null, reason } });
  }

  #letTimePass(): void {
    this.#change({});
    const { now } = this.state;
    this.#end(
      ({ el, chosen }) => chosen === null && el.expiresAt !== undefined && el.expiresAt <= now,
      'timeout',
    );
  }

  #change(part: Partial<StageState>): void {
    const now = Date.now();
    const { around, now: before } = this.state;
    const next = { ...this.state, ...part, now };
    // An open approval hides the questions. Their countdown pauses, since nobody can answer them.
    const items = around.asking ? next.items.map((item) => held(item, now - before)) : next.items;
    this.state = { ...next, items };
    this.#wake();
    for (const listener of this.#listeners) listener();
  }

  /** Schedules the next update: every second while a question counts down, otherwise when the next element expires. */
  #wake(): void {
    clearTimeout(this.#timer);
    const { items, around, now } = this.state;
    const waits = items.flatMap(({ el, chosen }) => {
      if (el.expiresAt === undefined || chosen !== null) return [];
      const left = el.expiresAt - now;
      if (el.kind !== 'ask') return left;
      return around.asking ? el.latestAt - now : left % SECOND_MS || SECOND_MS;
    });
    if (waits.length === 0) return;
    this.#timer = setTimeout(() => this.#letTimePass(), Math.max(SOONEST_MS, Math.min(...waits)));
  }
}

/** Extends an open question's time by `ms`, but never beyond the time that its agent waits. */
function held(item: StageItem, ms: number): StageItem {
  const { el, chosen } = item;
  if (el.kind !== 'ask' || chosen !== null) return item;
  return { ...item, el: { ...el, expiresAt: Math.min(el.expiresAt + ms, el.latestAt) } };
}

const keyOf = ({ agentId, id }: ScreenElement): string => `${agentId}:${id}`;

export const agentsOf = (items: readonly StageItem[]): string[] => [
  ...new Set(items.map(({ el }) => el.agentId)),
];
