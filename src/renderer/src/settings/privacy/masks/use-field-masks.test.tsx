// @vitest-environment happy-dom

import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { FieldMaskSet } from '@/lib/records/field-masks';
import { openWorkspace } from '@/store/testing/workspace';
import { setFieldMaskMode } from './masks';
import { useFieldMasks } from './use-field-masks';

afterEach(cleanup);

// The module is loaded with `body` and `to` masked. The server then also reports `from` as
// redacted, while the local edit only unmasks `to`.
test('a field that another admin has protected in the meantime stays protected', async () => {
  const overview = (masks: FieldMaskSet) => ({
    modules: [{ module_name: 'mail', display_name: 'Mail', fields: [], in_use: true, masks }],
    placeholder: '',
    can_edit: true,
  });
  const getFieldMaskOverview = vi.fn(async () => overview({ redact: ['body'], pseudonymize: ['to'] }));
  // Returns the masks it was sent, as a server would after storing them.
  const setFieldMasks = vi.fn(async (_org: string, _module: string, masks: FieldMaskSet) => masks);
  openWorkspace({ getFieldMaskOverview, setFieldMasks } as never);
  const { result } = renderHook(() => useFieldMasks('o', () => {}));
  // Lets the first load finish, since the overview is null until then.
  await act(async () => {});

  getFieldMaskOverview.mockResolvedValue(overview({ redact: ['body', 'from'], pseudonymize: ['to'] }));
  const { overview: shown, masksOf, setMasks } = result.current;
  await act(async () => setMasks('mail', setFieldMaskMode(masksOf(shown!.modules[0]!), 'to', 'visible')));
  // Reads `save` from the latest render, because an earlier one would still see the masks without
  // the edit.
  await act(async () => result.current.save());

  expect(setFieldMasks).toHaveBeenCalledWith('o', 'mail', { redact: ['body', 'from'], pseudonymize: [] });
  // The answer is now both the saved and the edited set.
  expect(result.current.count).toBe(0);
});
