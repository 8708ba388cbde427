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
  /** The person is being asked whether to discard the edits. */
  asking: boolean;
  error: string;
}

const IDLE: SaveBarState = { total: 0, canSave: false, saving: false, asking: false, error: '' };

/** Waits until the sections have rendered, because only then do they report which edits are left. */
const nextRender = () => new Promise((resolve) => setTimeout(resolve));

/** Tracks all edits of the open settings page, and asks about them before the person leaves it. */
export class SaveGuard {
  state = IDLE;
  private readonly refs = new Map<string, SectionRef>();
  private readonly counts = new Map<string, number>();
  private errors: ReadonlyMap<string, string> = new Map();
  /** The values that the last save may have refused, by section id. */
  private refused: ReadonlyMap<string, string | undefined> = new Map();
  /** The sections that are being saved. */
  private sending: readonly SectionRef[] = [];
  private pending: (() => void) | null = null;
  /** True while an action runs that the person has confirmed, so that it doesn't ask again. */
  private answered = false;
  private readonly listeners = new Listeners('save bar');

  readonly subscribe = this.listeners.subscribe;

  private get sections(): SaveBarSection[] {
    return [...this.refs.values()].map((ref) => ref.current);
  }

  /** Whether a section is being saved. Closed ones don't count, so that others can be saved in the meantime. */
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
    this.listeners.notify();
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
    const { count = 0, value } = this.refs.get(id)?.current ?? {};
    const isReplaced = this.refused.has(id) && this.refused.get(id) !== value;
    if (this.counts.get(id) !== count || isReplaced) this.dropError(id);
    this.counts.set(id, count);
    this.tell();
  }

  /** Saves all edits and returns whether that worked. If the person was about to leave, they leave after the save. */
  async save(): Promise<boolean> {
    const { sections } = this;
    if (changedCount(sections) === 0) return true;
    if (this.saving || !canSaveAll(sections)) return false;
    const sent = [...this.refs.values()];
    this.sending = sent;
    this.tell();
    const errors = await saveSections(sections);
    await nextRender();
    const isHere = ([id]: [string, string]) => this.refs.has(id);
    // If a section was closed during the save, the save bar no longer shows its error.
    const lost = saveErrorText(new Map([...errors].filter((each) => !isHere(each))), sections);
    if (lost) showToast({ tone: 'error', title: translate('profile.saveFailed'), description: lost });
    if (this.sending !== sent) return errors.size === 0;
    this.errors = new Map([...errors].filter(isHere));
    const sentValue = (id: string) => sections.find((section) => section.id === id)?.value;
    // If the person typed on during the save, the error stays, because the next key press would hide it too soon.
    const typedOn = ({ id, value }: SaveBarSection) => ![undefined, value].includes(sentValue(id));
    const refused = this.sections.filter((section) => !typedOn(section));
    this.refused = new Map(refused.map(({ id, value }) => [id, value]));
    this.sending = [];
    if (errors.size > 0) {
      this.tell();
      return false;
    }
    // If there are new edits, the person stays here.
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

  /** Runs the action immediately, or after asking about unsaved edits. A second call withdraws the question. */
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
    // Edits that are being saved aren't discarded, because they may still be stored.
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
