/*
 * Tests how `SaveGuard` saves, discards and asks before leaving, without rendering any component.
 * Sections are plain refs whose `current` is replaced by hand, followed by `changed`, just as a
 * rendered section would report itself. The usual path is an edit, a request to leave that is held
 * back, and then a save or discard that lets it run. Several cases change or close a section in
 * the middle of a save, where the order of steps decides the result.
 */
import { showToast } from 'bolm-ui/toast';
import { expect, test, vi } from 'vitest';
import { SaveGuard } from './save-guard';
import type { SaveBarSection } from './save-sections';

vi.mock('bolm-ui/toast', () => ({ showToast: vi.fn() }));

/**
 * Builds a guard with one registered section for each argument, named `s0` and `Part 0`, `s1` and
 * `Part 1` and so on. Each starts with one edit unless its fields say otherwise.
 */
function page(...sections: Partial<SaveBarSection>[]) {
  const guard = new SaveGuard();
  const refs = sections.map((fields, i) => {
    const ref = { current: { id: `s${i}`, label: `Part ${i}`, count: 1, ...fields } as SaveBarSection };
    const settle = () => {
      ref.current = { ...ref.current, count: 0 };
      guard.changed(ref.current.id);
    };
    const { save } = fields;
    ref.current.save = async () => {
      // A rejected save skips `settle`, so the section keeps its edit and still counts towards the
      // total.
      await save?.();
      settle();
    };
    ref.current.discard = settle;
    guard.register(ref.current.id, ref);
    return ref;
  });
  return { guard, refs };
}

test('leaving waits until every section is saved, and a failed one doesn’t stop the others', async () => {
  const save = vi.fn().mockRejectedValueOnce(new Error('no connection')).mockResolvedValue(undefined);
  const { guard } = page({ save }, {});
  const leave = vi.fn();
  guard.guard(leave);
  expect(guard.state).toMatchObject({ asking: true, total: 2 });
  await guard.save();
  expect(leave).not.toHaveBeenCalled();
  expect(guard.state).toMatchObject({ asking: true, total: 1, error: 'Part 0: no connection' });
  await guard.save();
  expect(leave).toHaveBeenCalledOnce();
  expect(guard.state).toMatchObject({ asking: false, total: 0, error: '' });
});

test('an action that the person has confirmed doesn’t ask again while it runs', () => {
  const { guard } = page({});
  // This section still reports its edit when the action runs, because it only updates on its next render.
  guard.register('slow', {
    current: { id: 'slow', label: '', count: 1, save: async () => {}, discard: () => {} },
  });
  const leave = vi.fn();
  // The inner call stands for a page that asks again during the confirmed action. `slow` still
  // counts one edit then, so without the `answered` flag `leave` would be held back.
  guard.guard(() => guard.guard(leave));
  guard.discard();
  expect(leave).toHaveBeenCalledOnce();
});

test('a second request to leave withdraws the question', () => {
  const { guard } = page({});
  const leave = vi.fn();
  guard.guard(leave);
  guard.guard(leave);
  expect(guard.state.asking).toBe(false);
  expect(leave).not.toHaveBeenCalled();
});

test('an invalid section prevents all others from being saved', async () => {
  const save = vi.fn();
  const { guard } = page({ valid: false }, { save });
  expect([guard.state.canSave, await guard.save()]).toEqual([false, false]);
  expect(save).not.toHaveBeenCalled();
});

test('a new edit during a save keeps the person on the page', async () => {
  const save = vi.fn().mockImplementationOnce(async () => {
    // A second edit, made before the save has finished.
    setTimeout(() => {
      // This timer starts before the one in `nextRender`, so it fires first. The section has gone
      // from 1 to 0 by then and returns to 1 before the guard decides whether to leave.
      refs[0]!.current = { ...refs[0]!.current, count: 1 };
      guard.changed('s0');
    });
  });
  const { guard, refs } = page({ save });
  const leave = vi.fn();
  guard.guard(leave);
  expect(await guard.save()).toBe(true);
  expect(leave).not.toHaveBeenCalled();
  expect(guard.state).toMatchObject({ asking: true, total: 1 });
});

test('if a section is closed while it is saved, its error appears in a toast and not in the save bar', async () => {
  const guard = new SaveGuard();
  const save = async () => {
    // Closes the section before the error arrives, so its id is no longer registered when the
    // errors are sorted into save bar and toast.
    unregister();
    throw new Error('no connection');
  };
  const unregister = guard.register('s', {
    current: { id: 's', label: 'Part', count: 1, save, discard: () => {} },
  });
  expect(await guard.save()).toBe(false);
  expect(guard.state.error).toBe('');
  expect(showToast).toHaveBeenCalledWith(expect.objectContaining({ description: 'Part: no connection' }));
});

// In the first case `a` is both sent and still present after the save, so it is remembered as
// refused and `ab` clears the error. In the second, `ab` was typed during the save of `a`, so
// nothing is remembered and `abc` leaves the error in place.
test.each([
  ['disappears when the person replaces the refused value', 'a', ['a', 'ab'], ['Part 0: taken', '']],
  [
    'stays readable if the person typed on during the save',
    'ab',
    ['ab', 'abc'],
    ['Part 0: taken', 'Part 0: taken'],
  ],
])('the error about a value %s', async (_, typedOn, typed, shown) => {
  const type = (value: string) => {
    refs[0]!.current = { ...refs[0]!.current, value };
    guard.changed('s0');
  };
  const save = async () => {
    type(typedOn);
    throw new Error('taken');
  };
  const { guard, refs } = page({ save, value: 'a' });
  guard.changed('s0');
  await guard.save();
  const errors = typed.map((value) => {
    type(value);
    return guard.state.error;
  });
  expect(errors).toEqual(shown);
});

test('leaving while a save hangs doesn’t discard the edits that are being saved', async () => {
  const discard = vi.fn();
  const { guard, refs } = page({ save: () => new Promise(() => {}) });
  refs[0]!.current.discard = discard;
  const leave = vi.fn();
  // Not awaited, because this save never finishes. The call marks the section as being saved
  // before its first wait, so the next line already sees that.
  void guard.save();
  guard.guard(leave);
  expect([guard.state.asking, leave.mock.calls.length]).toEqual([true, 0]);
  guard.discard();
  expect([leave.mock.calls.length, discard.mock.calls.length]).toEqual([1, 0]);
});

test('edits can be saved while the save of a closed section still hangs', async () => {
  const guard = new SaveGuard();
  const section = (id: string, save: () => Promise<void>): SaveBarSection => {
    return { id, label: id, count: 1, save, discard: () => {} };
  };
  const leave = guard.register('left', { current: section('left', () => new Promise(() => {})) });
  void guard.save();
  // The hanging save still holds this section's ref, but `saving` looks only at registered ones
  // and so turns false.
  leave();
  const save = vi.fn(async () => {});
  guard.register('next', { current: section('next', save) });
  expect(guard.state).toMatchObject({ saving: false, canSave: true });
  await guard.save();
  expect(save).toHaveBeenCalledOnce();
});
