// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { TestService } from '@/store/testing/service';
import { getState, setState } from '../state';
import { pickThreadLabels, renameThreadLabel } from './labels';

let service: TestService;
beforeEach(() => {
  service = new TestService();
});

test('selected labels are trimmed and deduplicated, and selecting the same ones again changes nothing', () => {
  setState({ threadList: { ...getState().threadList, filter: 'x' } });
  pickThreadLabels(['Rechnung', ' rechnung ', '']);
  const { threadList } = getState();
  expect(threadList).toMatchObject({ picked: ['Rechnung'], filter: null });
  pickThreadLabels(['Rechnung']);
  expect(getState().threadList).toBe(threadList);
});

test('renaming a selected label keeps it selected and reloads the inbox, but a failure changes nothing', async () => {
  pickThreadLabels(['Alt', 'x']);
  const held = service.hold('renameLabel');
  const renaming = renameThreadLabel('alt', 'Neu');
  (await held).fail(500);
  await expect(renaming).rejects.toThrow();
  expect(getState().threadList.picked).toEqual(['Alt', 'x']);
  await renameThreadLabel('alt', 'Neu');
  expect(getState().threadList).toMatchObject({ picked: ['x', 'Neu'], labelsRev: 1 });
  expect(service.count('listThreads')).toBe(1);
});
