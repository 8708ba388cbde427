/*
 * Checks where the limit lies between a system dialog and the main window, by asking about two
 * paths that differ by one character.
 */
import { dialog } from 'electron';
import { expect, test, vi } from 'vitest';

test('on Windows, a question with a word that a dialog would cut off is asked in the main window', async () => {
  vi.stubEnv('ZAVI_BOLM_OS_PLATFORM', 'win32');
  // Imported only now, since the platform has to be stubbed before these modules load.
  const { provideDependencies } = await import('../testing/dependencies');
  const { requestApproval } = await import('./ask-person');
  const askInMain = vi.fn(async () => false);
  provideDependencies({ host: { revealBolm: () => ({}), askInMain } as never });
  // Response 0 is "Deny", which ends the question at once. An immediate "Allow" would be asked
  // again.
  const box = vi.spyOn(dialog, 'showMessageBox').mockResolvedValue({ response: 0, checkboxChecked: false });
  const ask = async (path: string) => {
    const request = { tool_use_id: 't', tool: 'os_delete_file' };
    await requestApproval(request, { path }, {}, 1000, new AbortController().signal);
    return [box.mock.calls.length, askInMain.mock.calls.length];
  };
  // `C:\` and 47 letters make a word of 50 characters, which still fits; the 48th letter makes it
  // 51, which `CUT_WORD` matches.
  expect(await ask(`C:\\${'x'.repeat(47)} y`)).toEqual([1, 0]);
  expect(await ask(`C:\\${'x'.repeat(48)} y`)).toEqual([1, 1]);
  expect(askInMain).toHaveBeenCalledWith(
    expect.objectContaining({ facts: [`Datei: C:\\${'x'.repeat(48)} y`], lines: [] }),
    expect.anything(),
  );
});
