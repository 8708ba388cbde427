/*
 * Keeps the whole state of the label dialog in one model that its views share. Renames, merges and
 * deletes run through act, which allows one change at a time and reloads the list; after a success
 * the picks are rewritten to fit the new labels and a toast reports it. Changes that close a field
 * or view give the focus back to the search field.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import type { LabelInfo } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { replacePickedLabels } from '@/rules/labels';
import {
  canEditLabels,
  deleteThreadLabels,
  mergeThreadLabels,
  renameThreadLabel,
} from '@/store/inbox/labels';
import { useUndoToast } from '@/ui/area/use-undo-toast';
import { clusterLabels } from '../label-groups';
import { type LabelSort, searchLabels, sortLabelStats } from '../label-stats';
import { useLabelActions } from './use-label-actions';
import { useLabelList } from './use-label-list';

type LabelsMode = 'filter' | 'manage';

/**
 * Ignores case only, so 'Design' equals 'design' but accents and spaces still count. Null and
 * undefined equal each other, but never a string.
 */
export const sameLabel = (a: string | null | undefined, b: string | null | undefined): boolean =>
  a?.toLowerCase() === b?.toLowerCase();

/** Returns the rows to list. Picked labels that no longer exist come first, so that the person can deselect them. */
function rowsOf(labels: LabelInfo[] | null, picks: string[], sort: LabelSort): LabelInfo[] {
  // With 'Design' loaded, the picks 'design' and 'Alt' give one extra row, 'Alt' with count 0.
  // Before the first load every pick gets such a row.
  const unlisted = picks.filter((pick) => !labels?.some(({ label }) => sameLabel(label, pick)));
  return [...unlisted.map((label) => ({ label, count: 0, threads: 0 })), ...sortLabelStats(labels, sort)];
}

/** A merge in preparation: `source` will become part of `target`. */
export interface Merging {
  source: string;
  target: string | null;
  search: string;
}

export interface LabelsDialogProps {
  picked: string[];
  mode?: LabelsMode;
  onApply: (labels: string[]) => void;
  onClose: () => void;
}

export function useLabelsDialog({ picked, mode: first = 'filter', onApply, onClose }: LabelsDialogProps) {
  const { labels, error: loadError, load } = useLabelList();
  // The reload is part of each change, so busy lasts until the new list is there. As load catches
  // its own errors, a failed reload appears as loadError and doesn't make the change count as
  // failed.
  const { busy, error, setError, act } = useLabelActions(load);
  const [toast, showToast] = useUndoToast();
  const [mode, setMode] = useState(canEditLabels() ? first : 'filter');
  const [search, setSearch] = useState('');
  const [sort, setSort] = useState<LabelSort>('count');
  // Takes the prop only on the first render; later changes of picked don't touch the person's
  // selection.
  const [picks, setPicks] = useState(picked);
  const [active, setActive] = useState(0);
  /** Whether the active row in manage mode is highlighted: only while the person uses the arrow keys. */
  const [marking, setMarking] = useState(false);
  const [renaming, setRenaming] = useState<string | null>(null);
  const [merging, setMerging] = useState<Merging | null>(null);
  const [deleting, setDeleting] = useState<string | null>(null);
  const field = useRef<HTMLInputElement>(null);

  const rows = rowsOf(labels, picks, sort);
  const hits = searchLabels(rows, search);
  // One matching member keeps the whole group, so that a search never shows half of it.
  const groups = clusterLabels(labels ?? []).filter(
    ({ members }) => searchLabels(members, search).length > 0,
  );

  /** Increased to focus the search field. A layout effect does so immediately, so that no key press goes elsewhere. */
  const [returns, setReturns] = useState(0);
  useLayoutEffect(() => {
    // Zero on mount, so opening the dialog doesn't move the focus here. A counter rather than a
    // flag makes the effect run again for every request.
    if (returns > 0) field.current?.focus();
  }, [returns]);
  /** Wraps a setter, so that the search field gets the focus after the change. */
  const then =
    <T>(set: (value: T) => void) =>
    (value: T) => {
      set(value);
      setReturns((n) => n + 1);
    };
  const stopRenaming = () => {
    setError(null);
    then(setRenaming)(null);
  };
  const stopMerging = () => {
    setError(null);
    then(setMerging)(null);
  };
  // The active row is an index into the hits, so it goes back to the first one when the hits
  // change.
  const changeSearch = (text: string) => {
    setSearch(text);
    setActive(0);
  };
  const begin = (set: (label: string) => void) => (label: string) => {
    setError(null);
    set(label);
  };

  async function rename(text: string): Promise<void> {
    const old = renaming;
    const name = text.trim();
    // Compares exactly, so changing only the case, as in 'design' to 'Design', is still a rename.
    if (old === null || !name || name === old) return stopRenaming();
    const done = await act(() => renameThreadLabel(old, name));
    if (!done) return;
    // The store may answer with another spelling than the typed one. The check for a merge below
    // uses the rows from before the change; in the reloaded list the new name would always be
    // found.
    const stored = done.answer?.label ?? name;
    stopRenaming();
    setPicks((now) => replacePickedLabels(now, [old], stored));
    // If the new name already existed, two labels were merged, which can't be undone.
    const merged = rows.some(({ label }) => sameLabel(label, stored) && !sameLabel(label, old));
    showToast(
      translate('art.l.renamedUndo', { label: stored }),
      merged ? null : () => void undo(stored, old),
    );
  }

  // Doesn't go through act, so it sets no busy state, and it has to reload and report a failure
  // itself.
  async function undo(stored: string, old: string): Promise<void> {
    try {
      await renameThreadLabel(stored, old);
      setPicks((now) => replacePickedLabels(now, [stored], old));
      await load();
    } catch (failure) {
      setError(failure);
    }
  }

  async function merge(members: string[], into: string): Promise<void> {
    const target = into.trim();
    if (!target || members.length < 2) return;
    // A failure leaves the merge view open with its choice, so the person can try again.
    if (!(await act(() => mergeThreadLabels(members, target)))) return;
    setPicks((now) => replacePickedLabels(now, members, target));
    showToast(translate('labels.merged', { n: members.length, label: target }));
    stopMerging();
  }

  async function remove(): Promise<void> {
    if (deleting === null) return;
    const done = await act(() => deleteThreadLabels([deleting]));
    // The question closes after a failure too, which uncovers the error in the dialog below.
    then(setDeleting)(null);
    if (!done) return;
    setPicks((now) => replacePickedLabels(now, [deleting], null));
    showToast(translate('labels.deleted', { label: deleting }));
  }

  return {
    mode,
    setMode: then((next: LabelsMode) => {
      // The search and the picks survive the switch; only a rename, the error and the active row
      // are reset.
      setMode(next);
      setActive(0);
      setRenaming(null);
      setError(null);
    }),
    labels,
    loadError,
    load,
    field,
    focusField: () => field.current?.focus(),
    search,
    changeSearch,
    clearSearch: () => then(changeSearch)(''),
    sort,
    setSort: then((next: LabelSort) => {
      setSort(next);
      setActive(0);
    }),
    hits,
    groups,
    picks,
    togglePick: (label: string) =>
      setPicks((now) => {
        // Toggling 'design' while 'Design' is picked removes it. If nothing was removed, the label
        // is added at the end.
        const left = now.filter((pick) => !sameLabel(pick, label));
        return left.length < now.length ? left : [...now, label];
      }),
    clearPicks: () => then(setPicks)([]),
    active,
    setActive,
    marking,
    setMarking,
    renaming,
    startRenaming: begin(setRenaming),
    stopRenaming,
    rename,
    merging,
    startMerging: begin((source) => setMerging({ source, target: null, search: '' })),
    // Stays null once the merge view has closed, so a late change can't open it again.
    changeMerging: (change: Partial<Merging>) => setMerging((now) => now && { ...now, ...change }),
    stopMerging,
    merge,
    deleting,
    askDelete: begin(setDeleting),
    cancelDelete: () => {
      setError(null);
      then(setDeleting)(null);
    },
    remove,
    busy,
    error,
    toast,
    // Only hands over the picks; closing the dialog is left to the receiver.
    apply: () => onApply(picks),
    close: onClose,
    /** Handles Escape: cancels the innermost step first. */
    stepBack: () => {
      // The row or view must stay until the running change has ended, because a failure is shown
      // next to it. The delete question isn't a step here, as it has its own cancelDelete.
      if (busy) return;
      if (renaming !== null) stopRenaming();
      else if (merging !== null) stopMerging();
      else if (search) then(changeSearch)('');
      else onClose();
    },
  };
}

export type LabelsModel = ReturnType<typeof useLabelsDialog>;
