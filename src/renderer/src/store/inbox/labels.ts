import { ApiError, throwUnlessDone } from '@/lib/api/api-error';
import type { LabelInfo } from '@/lib/records/messages';
import { replacePickedLabels } from '@/rules/labels';
import { getApi, getState, setState } from '../state';
import { loadThreadList } from './thread-inbox';

const LABELED_PAGE_SIZE = 30;

/** The labels in `from` were renamed to or merged into `label`, or deleted if it is null. */
export interface LabelChange {
  from?: string[];
  label?: string | null;
}

/** Selects the labels whose messages the inbox shows instead of threads. */
export function pickThreadLabels(labels: string[]): void {
  const picks = new Map<string, string>();
  for (const label of labels.map((entry) => entry.trim())) {
    if (label && !picks.has(label.toLowerCase())) picks.set(label.toLowerCase(), label);
  }
  const picked = [...picks.values()];
  const before = getState().threadList.picked ?? [];
  if (picked.length === before.length && picked.every((label, index) => label === before[index])) return;
  setState(({ threadList }) => ({ threadList: { ...threadList, picked, filter: null } }));
}

export const pickThreadLabel = (label: string | null) => pickThreadLabels(label === null ? [] : [label]);

export async function listLabeledMessages(labels: string | string[], before?: string) {
  const [first] = [labels].flat();
  const api = getApi();
  if (!api || first === undefined) return { label: first ?? '', messages: [], has_more: false };
  const asked = Array.isArray(labels) && labels.length === 1 ? first : labels;
  return api.listLabeled(asked, { before, limit: LABELED_PAGE_SIZE });
}

/** Loads all labels. If the service doesn't support this, returns those that came with the inbox. */
export async function loadThreadLabels(): Promise<LabelInfo[]> {
  try {
    return (await getApi()?.listLabels()) ?? getState().threadList.labels;
  } catch (failure) {
    if (failure instanceof ApiError && failure.isMissing) return getState().threadList.labels;
    throw failure;
  }
}

export function afterLabelsChanged(change: LabelChange | null | undefined): void {
  const from = change?.from;
  setState(({ threadList }) => ({
    threadList: {
      ...threadList,
      ...(Array.isArray(from) && {
        picked: replacePickedLabels(threadList.picked ?? [], from, change?.label ?? null),
      }),
      labelsRev: (threadList.labelsRev ?? 0) + 1,
    },
  }));
  void loadThreadList();
}

/**
 * Returns an error handler that ignores the failure if the change was made after all: `labels` no longer exist, and
 * `target` does unless they were deleted.
 */
const orRelabelled = (labels: string[], target: string | null) => (failure: unknown) =>
  throwUnlessDone(failure, async () => {
    const now = (await getApi()!.listLabels()).map(({ label }) => label);
    const isThere = target === null || now.some((label) => label.toLowerCase() === target.toLowerCase());
    return isThere && labels.every((label) => label === target || !now.includes(label));
  });

export async function renameThreadLabel(label: string, name: string) {
  const answer = await getApi()!
    .renameLabel(label, name)
    .catch(orRelabelled([label], name));
  afterLabelsChanged({ from: [label], label: answer?.label ?? name });
  return answer;
}

export async function mergeThreadLabels(labels: string[], target: string) {
  const answer = await getApi()!.mergeLabels(labels, target).catch(orRelabelled(labels, target));
  afterLabelsChanged({ from: labels, label: answer?.label ?? target });
  return answer;
}

export async function deleteThreadLabels(labels: string[]) {
  const answer = await getApi()!.deleteLabels(labels).catch(orRelabelled(labels, null));
  afterLabelsChanged({ from: labels, label: null });
  return answer;
}

export const canEditLabels = (): boolean => getApi() !== undefined;
