/*
 * Tests saving, switching and removing schedules against a small in-memory service whose state is
 * `triggers`. Each write through `updateAgent` replaces that array and its ids, so a test can keep
 * the earlier array as `shown`, the outdated list a person is looking at. The tests then change
 * the stored list or break the connection and check that edits still reach the right schedule,
 * exactly once.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { AgentPatch } from '@/lib/api/agents';
import type { ApiClient } from '@/lib/api/api-client';
import type { AgentDetail, AgentTrigger } from '@/lib/records/agents';
import { getApi, setApi } from '@/store/state';
import { removeSchedule, saveSchedule, switchSchedule } from './changes';
import type { ScheduleTrigger } from './triggers';

/**
 * `more` is spread last, so a `config` in it replaces the whole default one, including the
 * `prompt` argument.
 */
const schedule = (id: string, prompt: string, more: Partial<ScheduleTrigger> = {}): ScheduleTrigger => ({
  id,
  type: 'schedule',
  config: { cron: '0 8 * * *', timezone: 'UTC', prompt, channel_id: 'c1' },
  is_active: true,
  ...more,
});

let triggers: AgentTrigger[];
/**
 * Counts writes to make new ids, such as `w1-0` for the first entry of the first write. It isn't
 * reset between tests, so ids don't repeat.
 */
let written = 0;
const event: AgentTrigger = { type: 'module_event', module_name: 'crm', event_type: 'won', is_active: true };

beforeEach(() => {
  triggers = [
    event,
    schedule('1', 'one'),
    schedule('2', 'two'),
    schedule('9', 'own', { created_by: 'agent' }),
  ];
  setApi({
    // The clone keeps callers from changing the stored triggers in place.
    getAgent: async () => ({ triggers: structuredClone(triggers) }) as AgentDetail,
    // Like the service: saved triggers get new ids, and the agent's own schedules aren't part of the saved list.
    updateAgent: async (_: string, patch: AgentPatch) => {
      written += 1;
      triggers = [
        ...patch.triggers!.map((trigger, index) => ({ ...trigger, id: `w${written}-${index}` })),
        ...triggers.filter((trigger) => trigger.created_by === 'agent'),
      ];
    },
  } as unknown as ApiClient);
});

/**
 * Describes each trigger by its module or prompt, plus "off" if inactive: "crm", "two off". Ids
 * are left out because they change with each write.
 */
const storedSchedules = () =>
  triggers.map(({ config, is_active, module_name }) =>
    [module_name ?? config?.prompt, !is_active && 'off'].filter(Boolean).join(' '),
  );

test('simultaneous changes to an outdated list are all applied', async () => {
  const [, one, two] = triggers as ScheduleTrigger[];
  // Another device adds a schedule after this list was shown.
  const shown = triggers;
  // This write gives `one` and `two` new ids, so the changes below have to find them by content.
  await saveSchedule('a', schedule('', 'theirs'), undefined, shown);
  // Started before the other two and not awaited, so it is first in the queue and its undo
  // function can be fetched later.
  const removed = removeSchedule('a', one!, shown);
  await Promise.all([
    switchSchedule('a', two!, false, shown),
    saveSchedule('a', schedule('', 'new'), undefined, shown),
    removed,
  ]);
  expect(storedSchedules()).toEqual(['crm', 'two off', 'theirs', 'new', 'own']);
  // Switching must leave the rest alone, including the channel that the editor doesn't show.
  expect(triggers[1]!.config).toEqual(two!.config);

  const undo = await removed;
  await undo!();
  // The second call finds `one` already restored and leaves the list as it is.
  await undo!();
  expect(storedSchedules()).toEqual(['crm', 'one', 'two off', 'theirs', 'new', 'own']);
});

test('a schedule that is switched right before a change of the organisation is sent to its own one', async () => {
  const api = getApi()!;
  const sent = [vi.spyOn(api, 'getAgent'), vi.spyOn(api, 'updateAgent')];
  api.bolmOrg = 'one';
  const switched = switchSchedule('a', triggers[1] as ScheduleTrigger, false, triggers);
  // Runs before the queued change sends anything, since the change starts in a later microtask.
  // The organisation must therefore have been read when `switchSchedule` was called.
  api.bolmOrg = 'two';
  await switched;
  expect(sent.flatMap(({ mock }) => mock.calls.map((call) => call.at(-1)))).toEqual(['one', 'one', 'one']);
});

test('retrying a save whose response got lost doesn’t create a second schedule', async () => {
  const service = getApi()!;
  const shown = triggers;
  const loseAnswers = () =>
    setApi({
      ...service,
      updateAgent: async (id: string, patch: AgentPatch) => {
        // The write goes through before the error is thrown, so the service has stored what the
        // caller believes has failed.
        await service.updateAgent(id, patch);
        throw new Error('timeout');
      },
    } as unknown as ApiClient);
  const [, one] = triggers as ScheduleTrigger[];
  // Both retries must recognise `next` in the stored list: the first would otherwise append "new"
  // twice, and the second would no longer find "one", which is already "changed".
  for (const [next, old] of [
    [schedule('', 'new'), undefined],
    [schedule('', 'changed'), one],
  ] as const) {
    loseAnswers();
    await expect(saveSchedule('a', next, old, shown)).rejects.toThrow('timeout');
    setApi(service);
    await saveSchedule('a', next, old, shown);
  }
  expect(storedSchedules()).toEqual(['crm', 'changed', 'two', 'new', 'own']);
});

test('switching doesn’t restore a deleted schedule, and a failed change doesn’t block the next one', async () => {
  const gone = schedule('7', 'gone');
  const api = getApi();
  // The load fails here, before anything is written. The next change waits on the same queue and
  // must still run.
  setApi({ getAgent: async () => Promise.reject(new Error('offline')) } as unknown as ApiClient);
  await expect(switchSchedule('a', gone, false, [...triggers, gone])).rejects.toThrow('offline');
  setApi(api);
  await expect(switchSchedule('a', gone, true, [...triggers, gone])).rejects.toMatchObject({ status: 404 });
  expect(storedSchedules()).toEqual(['crm', 'one', 'two', 'own']);
});

type Change = (one: ScheduleTrigger, shown: AgentTrigger[]) => Promise<unknown>;
const rewrite: Change = (one, shown) => saveSchedule('a', schedule('', 'one, and more'), one, shown);
/**
 * Dropping the id mimics what the form returns, which has no id either. Only the time differs from
 * `one`.
 */
const move: Change = (one, shown) =>
  saveSchedule('a', { ...one, id: undefined, config: { ...one.config, cron: '0 9 * * *' } }, one, shown);
const pause: Change = (one, shown) => switchSchedule('a', one, false, shown);
const remove: Change = (one, shown) => removeSchedule('a', one, shown);

test.each([
  ['moved', 'rewrites', { cron: '0 10 * * *' }, rewrite, '0 10 * * * one, and more'],
  ['moved', 'pauses', { cron: '0 10 * * *' }, pause, '0 10 * * * one off'],
  ['moved', 'removes', { cron: '0 10 * * *' }, remove, undefined],
  ['rewritten', 'moves', { prompt: 'one, but short' }, move, '0 9 * * * one, but short'],
])(
  'a schedule that a colleague has %s and the person %s is stored at most once, with both changes',
  async (_theirs, _mine, theirs, change, left) => {
    const shown = triggers;
    const [, one, two, own] = shown as ScheduleTrigger[];
    // Neither the old id nor the old content of `one` exists any more. The moved rows are matched
    // by their unchanged prompt, the rewritten one by its position and unchanged cron expression.
    triggers = [
      event,
      { ...one!, id: 'n1', config: { ...one!.config, ...theirs } },
      { ...two!, id: 'n2' },
      own!,
    ];
    await change(one!, shown);
    // Cuts off the event at the start and the agent's own schedule at the end.
    const jobs = triggers
      .slice(1, -1)
      .map(({ config, is_active }) => `${config?.cron} ${config?.prompt}${is_active ? '' : ' off'}`);
    expect(jobs).toEqual([...(left ? [left] : []), '0 8 * * * two']);
  },
);

test('an agent’s own schedule is sent with all fields, including changes made by others', async () => {
  const updateAgentTrigger = vi.fn();
  setApi({ ...getApi(), updateAgentTrigger } as unknown as ApiClient);
  const shown = triggers;
  const own = shown[3] as ScheduleTrigger;
  // Someone else has moved the schedule from 8 to 10 o'clock. The person changed only the prompt
  // and the state, so 10 must survive although their form still says 8.
  triggers = [schedule('9', 'own', { created_by: 'agent', config: { ...own.config, cron: '0 10 * * *' } })];
  await saveSchedule('a', schedule('', 'own, and more', { is_active: false }), own, shown);
  expect(updateAgentTrigger).toHaveBeenCalledWith('a', '9', {
    cron: '0 10 * * *',
    timezone: 'UTC',
    prompt: 'own, and more',
    is_active: false,
  });
});

// `toMatchObject` would fail for a missing `config`, as undefined doesn't match null.
test('a trigger without settings is sent with `config: null`, not without the field', async () => {
  await saveSchedule('a', schedule('', 'new'), undefined, triggers);
  expect(triggers[0]).toMatchObject({ module_name: 'crm', config: null });
});
