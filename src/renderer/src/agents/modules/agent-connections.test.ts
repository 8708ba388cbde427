// @vitest-environment happy-dom

import { beforeEach, expect, it, vi } from 'vitest';
import type { ConnectionsBody } from '@/lib/api/agents';
import type { ApiClient } from '@/lib/api/api-client';
import { readAgentModule } from '@/lib/readers/modules';
import type { AgentModule } from '@/lib/records/modules';
import { AgentConnections } from './agent-connections';
import { isReadTool, type ModuleConnectionDraft, toggleSorted } from './connection-rules';

/**
 * Builds a connected and enabled module with the tools a, b and c. `fields` is spread last and can
 * override each of these.
 */
const module = (module_name: string, fields: Partial<AgentModule> = {}): AgentModule =>
  readAgentModule({
    module_name,
    connected: true,
    enabled: true,
    tools: ['a', 'b', 'c'].map((name) => ({ name })),
    ...fields,
  })!;

/**
 * Returns the full tool list: `blockedTools('a')` marks a as blocked, and b and c as not blocked.
 */
const blockedTools = (...names: string[]) =>
  module('mail').tools.map((tool) => ({ ...tool, blocked: names.includes(tool.name) }));

/** A service that stores the modules in memory. Each save waits until the test calls `answer`. */
class Service {
  /**
   * The organisation forbids `shop` and it isn't enabled, so requests leave it out. `mail` is
   * therefore the first and only module in each body.
   */
  modules = [module('mail'), module('shop', { org_active: false, enabled: false })];
  readonly puts: ConnectionsBody[] = [];
  readonly orgs: unknown[] = [];
  bolmOrg = 'one';
  private answers: ((failure?: Error) => void)[] = [];

  getConnections = async () => ({ modules: this.modules });
  /**
   * Records the request as soon as it arrives, before it is answered. The failure passed to
   * `answer` decides whether its promise rejects.
   */
  updateConnections = (_agent: string, body: ConnectionsBody, org?: string | null) => {
    this.puts.push(body);
    this.orgs.push(org);
    return new Promise<void>((resolve, reject) => {
      this.answers.push((failure) => {
        if (failure) return reject(failure);
        const blocked = body.modules[0]!.blocked_tools!;
        const tools = this.modules[0]!.tools.map((tool) => ({
          ...tool,
          blocked: blocked.includes(tool.name),
        }));
        this.modules = [{ ...this.modules[0]!, tools, enabled: body.modules[0]!.enabled }, this.modules[1]!];
        resolve();
      });
    });
  };
  /**
   * The first wait gives a save time to load the modules and reach `updateConnections`; until
   * then, there is no answer to take from the queue. The second lets the code after the response
   * run, including the reload or the next save.
   */
  answer = async (failure?: Error) => {
    await settled();
    this.answers.shift()!(failure);
    await settled();
  };
}

/**
 * A timer fires only after the promise callbacks that are already queued and those they queue in
 * turn, so a save runs on until it needs an answer.
 */
const settled = () => new Promise((done) => setTimeout(done));
/**
 * Returns a function of the current draft rather than a fixed list, so the same change can be
 * applied again to newly loaded state.
 */
const block =
  (name: string, on = true) =>
  (now: ModuleConnectionDraft) => ({
    blocked: toggleSorted(now.blocked, name, on),
  });

let service: Service;
let connections: AgentConnections;
const listeners = { saved: vi.fn(), failed: vi.fn() };
const blocked = () => connections.snapshot().draft.mail!.blocked;

// Subscribing starts the first load. It must finish before a test calls `apply`, which ignores
// modules that the draft doesn't contain yet.
beforeEach(async () => {
  vi.clearAllMocks();
  service = new Service();
  connections = new AgentConnections(service as unknown as ApiClient, 'nora');
  connections.subscribe(() => {});
  await settled();
});

it('sends one save at a time, the last one with the state of all switches', async () => {
  // The first call starts a save immediately and takes only b with it. The changes for a and c
  // wait and go out together, which gives the bodies ['b'] and ['a', 'b', 'c'].
  for (const tool of ['b', 'a', 'c']) connections.apply('mail', block(tool), listeners);
  await service.answer();
  expect(blocked()).toEqual(['a', 'b', 'c']);
  // Loading the modules again during a save doesn't change the switches.
  window.dispatchEvent(new Event('focus'));
  await settled();
  expect(blocked()).toEqual(['a', 'b', 'c']);
  await service.answer();
  expect(service.puts.map(({ modules }) => modules[0]!.blocked_tools)).toEqual([['b'], ['a', 'b', 'c']]);
  expect(service.puts[1]!.modules.map(({ module_name }) => module_name)).toEqual(['mail']);
  expect(blocked()).toEqual(['a', 'b', 'c']);
});

it('drops the choices of a failed save, and saves those made in the meantime', async () => {
  connections.apply('mail', block('a'), listeners);
  await service.answer();
  connections.apply('mail', block('b'), listeners);
  // At this point a is stored, b is being saved and c is waiting. When b fails, the draft is
  // rebuilt from the stored ['a'] plus the waiting c, giving ['a', 'c'].
  connections.apply('mail', block('c'), listeners);
  await service.answer(new Error('offline'));
  expect(blocked()).toEqual(['a', 'c']);
  expect(listeners.failed).toHaveBeenCalledOnce();
  await service.answer();
  expect(service.puts.at(-1)!.modules[0]!.blocked_tools).toEqual(['a', 'c']);
  connections.apply('mail', block('b'), listeners);
  await service.answer(new Error('offline'));
  expect(blocked()).toEqual(['a', 'c']);
});

it('sends waiting choices to the agent’s organisation, even if the person has switched to another one', async () => {
  connections.apply('mail', block('a'), listeners);
  // Lets the save of a reach the service, so that b has to wait while the organisation changes.
  // The organisation was read when the instance was created, so both requests name `one`.
  await settled();
  connections.apply('mail', block('b'), listeners);
  service.bolmOrg = 'two';
  await service.answer();
  await service.answer();
  expect(service.orgs).toEqual(['one', 'one']);
});

it('saves a switch that is toggled repeatedly, also after a save whose response got lost', async () => {
  for (const on of [true, false, true]) {
    connections.apply('mail', block('a', on), listeners);
    await service.answer();
  }
  expect(service.puts.map(({ modules }) => modules[0]!.blocked_tools)).toEqual([['a'], [], ['a']]);
  connections.apply('mail', block('b'), listeners);
  await settled();
  // The service now holds b as blocked although the request is about to fail, as when only the
  // response is lost. The reload after the failed save brings b back into the draft, and turning
  // it off is then a real change that gets sent.
  service.modules = [module('mail', { tools: blockedTools('a', 'b') }), service.modules[1]!];
  await service.answer(new Error('lost'));
  expect(blocked()).toEqual(['a', 'b']);
  connections.apply('mail', block('b', false), listeners);
  await service.answer();
  expect(blocked()).toEqual(['a']);
});

it('keeps a tool blocked that the person blocked on another device', async () => {
  // Changes the service after the first load, so the draft doesn't know about a. The save loads
  // again and applies b to ['a'] instead of to its own old state.
  service.modules = [module('mail', { tools: blockedTools('a') }), service.modules[1]!];
  connections.apply('mail', block('b'), listeners);
  await service.answer();
  expect(service.puts[0]!.modules[0]!.blocked_tools).toEqual(['a', 'b']);
});

it('sends nothing for a switch that was turned on and off again before its save', async () => {
  // The save that starts here contains only a. Both changes to b wait, and together they lead back
  // to the stored ['a'], so the second round sends no request and doesn't call `saved`.
  connections.apply('mail', block('a'), listeners);
  connections.apply('mail', block('b'), listeners);
  connections.apply('mail', block('b', false), listeners);
  await service.answer();
  expect(service.puts).toHaveLength(1);
  expect(listeners.saved).toHaveBeenCalledOnce();
});

// The prefix must be a whole word, in any case: `getter` and `listings_create` merely begin with
// the same letters, and `budget_list` has the word at its end.
it.each([
  ['get_issue', true],
  ['listUsers', true],
  ['GET_ISSUE', true],
  ['getter', false],
  ['listings_create', false],
  ['budget_list', false],
])('recognises whether the tool %s only reads: %s', (name, reads) => expect(isReadTool(name)).toBe(reads));
