import { Listeners } from 'bolm-ui/listeners';
import { showToast } from 'bolm-ui/toast';
import { translate } from '@/lib/texts/translate';
import type { Leaving } from '../unsaved';
import { canSaveAll, changedCount, type SaveBarSection, saveErrorText, saveSections } from './save-sections';

interface SectionRef {
  current: SaveBarSection;
}

interface SaveBarState {
  total: number;
  canSave: boolean;
  saving: boolean;
  /** The question whether to drop the edits is open. */
  asking: boolean;
  error: string;
}

const IDLE: SaveBarState = { total: 0, canSave: false, saving: false, asking: false, error: '' };

/** Sections tell with their next drawing which edits are left. */
const drawn = () => new Promise((resolve) => setTimeout(resolve));

/** All edits of the open settings page, and the one question that stands before leaving them. */
export class SaveGuard {
  state = IDLE;
  private readonly refs = new Map<string, SectionRef>();
  private readonly counts = new Map<string, number>();
  private errors: ReadonlyMap<string, string> = new Map();
  /** The sections whose edits the last save takes along. */
  private sending: readonly SectionRef[] = [];
  private pending: (() => void) | null = null;
  /** Set while an answered action runs: what it asks for on its way has been agreed to. */
  private answered = false;
  private readonly listeners = new Listeners('save bar');

  readonly subscribe = this.listeners.subscribe;

  private get sections(): SaveBarSection[] {
    return [...this.refs.values()].map((ref) => ref.current);
  }

  /** Who has left what is being saved writes something else by now. */
  private get saving(): boolean {
    return [...this.refs.values()].some((ref) => this.sending.includes(ref));
  }

  private tell(): void {
    const { sections, saving } = this;
    const total = changedCount(sections);
    if (total === 0 && !saving) this.pending = null;
    this.state = {
      total,
      canSave: !saving && canSaveAll(sections),
      saving,
      asking: this.pending !== null,
      error: saveErrorText(this.errors, sections),
    };
    this.listeners.tell();
  }

  private dropError(id: string): void {
    if (this.errors.has(id)) this.errors = new Map([...this.errors].filter(([key]) => key !== id));
  }

  register(id: string, ref: SectionRef): () => void {
    this.refs.set(id, ref);
    this.tell();
    return () => {
      if (this.refs.get(id) === ref) this.refs.delete(id);
      this.counts.delete(id);
      this.dropError(id);
      this.tell();
    };
  }

  changed(id: string): void {
    const count = this.refs.get(id)?.current.count ?? 0;
    if (this.counts.get(id) !== count) this.dropError(id);
    this.counts.set(id, count);
    this.tell();
  }

  /** True when everything was stored. That is also an answer to the open question. */
  async save(): Promise<boolean> {
    const { sections } = this;
    if (changedCount(sections) === 0) return true;
    if (this.saving || !canSaveAll(sections)) return false;
    const sent = [...this.refs.values()];
    this.sending = sent;
    this.tell();
    const errors = await saveSections(sections);
    await drawn();
    const isHere = ([id]: [string, string]) => this.refs.has(id);
    // Who has left a section meanwhile no longer sees the bar.
    const lost = saveErrorText(new Map([...errors].filter((each) => !isHere(each))), sections);
    if (lost) showToast({ tone: 'error', title: translate('profile.saveFailed'), description: lost });
    if (this.sending !== sent) return errors.size === 0;
    this.errors = new Map([...errors].filter(isHere));
    this.sending = [];
    if (errors.size > 0) {
      this.tell();
      return false;
    }
    // Whoever went on writing meanwhile is not taken away from it.
    const action = changedCount(this.sections) === 0 ? this.pending : null;
    if (action) this.pending = null;
    this.tell();
    this.run(action);
    return true;
  }

  discardAll(): void {
    for (const { count, discard } of this.sections) if (count > 0) discard();
    this.errors = new Map();
    this.tell();
  }

  /** Runs the action now, or once the person has decided about their edits. A second wish withdraws the question. */
  guard = (action: () => void): Leaving => {
    if (this.answered || changedCount(this.sections) === 0) {
      action();
      return 'left';
    }
    this.pending = this.pending ? null : action;
    this.tell();
    return 'asked';
  };

  keep(): void {
    this.pending = null;
    this.tell();
  }

  discard(): void {
    const action = this.pending;
    this.pending = null;
    // What is being saved can still arrive.
    if (this.saving) this.tell();
    else this.discardAll();
    this.run(action);
  }

  private run(action: (() => void) | null): void {
    this.answered = true;
    try {
      action?.();
    } finally {
      this.answered = false;
    }
  }
}
