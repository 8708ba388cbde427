import { errorText } from '../errors';

/** A section of a settings page with its edits, as registered with the save bar. */
export interface SaveBarSection {
  id: string;
  label: string;
  /** The number of changed fields. */
  count: number;
  valid?: boolean;
  /** A value that the service may refuse, or has refused. Its error disappears when the person enters another one. */
  value?: string;
  busy?: boolean;
  /** Resolves once the changes are stored and no longer count as edits. May reject with any error. */
  save: () => Promise<void>;
  discard: () => void;
}

type Records = readonly SaveBarSection[];

export const changedCount = (sections: Records): number =>
  sections.reduce((sum, { count }) => sum + Math.max(0, count), 0);

export const canSaveAll = (sections: Records): boolean =>
  changedCount(sections) > 0 &&
  sections.every(({ count, valid, busy }) => !busy && (count <= 0 || valid !== false));

/** Saves the sections one after another, even if one fails. Returns the errors by section id. */
export async function saveSections(sections: Records): Promise<Map<string, string>> {
  const errors = new Map<string, string>();
  for (const { id, count, save } of sections) {
    if (count <= 0) continue;
    try {
      await save();
    } catch (failure) {
      errors.set(id, errorText(failure));
    }
  }
  return errors;
}

export function saveErrorText(errors: ReadonlyMap<string, string>, sections: Records): string {
  return [...errors]
    .map(([id, message]) => {
      const label = sections.find((section) => section.id === id)?.label;
      return label ? `${label}: ${message}` : message;
    })
    .join(' · ');
}
