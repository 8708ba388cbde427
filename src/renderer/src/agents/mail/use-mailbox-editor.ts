import { useCallback, useEffect, useRef, useState } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { Mailbox, MailboxList, MailboxTest, MailPreset } from '@/lib/api/mailboxes';
import { translate } from '@/lib/texts/translate';
import { mailboxFields, mailboxSummary } from '@/rules/mailboxes';
import { patchAgent } from '@/store/agents/agents';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';
import {
  changeDraft,
  draftAddress,
  draftFromMailbox,
  hasDraftConflict,
  isDraftValid,
  isSameDomain,
  MAILBOX_ADDRESS_PATTERN,
  MAILBOX_DRAFT_DEFAULTS,
  type MailboxDraft,
  mailboxDraftKey,
  mailboxPayload,
  rebaseDraft,
  withPreset,
  withServersFor,
} from './draft';

const PRESET_WAIT_MS = 450;
const SERVER_FIELDS = ['imap_host', 'imap_port', 'imap_tls', 'smtp_host', 'smtp_port', 'smtp_tls'] as const;

/** The state that is reset when another mailbox is selected. */
interface Editing {
  selectedId: string | null;
  draft: MailboxDraft;
  /** The mailbox as last loaded or saved. */
  stored: MailboxDraft;
  /** Whether the person has entered servers. A lookup then no longer replaces them. */
  serversTouched: boolean;
  advanced: boolean;
  preset: MailPreset | null;
  test: MailboxTest | null;
  testError: string | null;
}

function editingOf(mailbox: Mailbox | null | undefined): Editing {
  const draft = mailbox ? draftFromMailbox(mailbox) : MAILBOX_DRAFT_DEFAULTS;
  return {
    selectedId: mailbox?.id ?? null,
    draft,
    stored: draft,
    serversTouched: false,
    advanced: false,
    preset: null,
    test: null,
    testError: null,
  };
}

const storeAgentMailboxes = (agentId: string, mailboxes: Mailbox[]) =>
  patchAgent(agentId, () => mailboxFields({ mailboxes: mailboxes.map(mailboxSummary) }));

async function findMailbox(agentId: string, address: string): Promise<Mailbox | undefined> {
  const { mailboxes } = await getApi()!.listMailboxes(agentId);
  return mailboxes.find((mailbox) => mailbox.address === address);
}

/** Loads an agent's mailboxes, and holds the edits of the selected one. */
export function useMailboxEditor(agentId: string) {
  const [list, setList] = useState<MailboxList | null>(null);
  const [loadError, setLoadError] = useState<ApiError | null>(null);
  const [editing, setEditing] = useState(() => editingOf(null));
  const [presetLoading, setPresetLoading] = useState(false);
  const [testing, setTesting] = useState(false);
  /** Counts the changes of the list, so that an older response doesn't undo them. */
  const listVersion = useRef(0);
  /** Counts the changes of the draft. The result of a connection test is ignored after a change. */
  const draftVersion = useRef(0);

  /** Whether the request that creates a mailbox got no response. The mailbox may exist. */
  const lost = useRef(false);

  const { selectedId, draft } = editing;
  const latestDraft = useRef(draft);
  latestDraft.current = draft;
  const mailboxes = list?.mailboxes ?? [];
  const legacy = list?.legacy ?? false;
  const mailbox = mailboxes.find(({ id }) => id === selectedId) ?? null;
  const address = draftAddress(draft);
  const filled = address !== '';
  const valid = isDraftValid(draft, mailbox);

  const edit = useCallback((change: (now: Editing) => Editing) => {
    draftVersion.current += 1;
    setTesting(false);
    setEditing(change);
  }, []);

  const load = useCallback(async () => {
    listVersion.current += 1;
    const mine = listVersion.current;
    let answer: MailboxList = { mailboxes: [], legacy: true };
    let problem: ApiError | null = null;
    try {
      answer = await getApi()!.listMailboxes(agentId);
    } catch (failure) {
      const error = toApiError(failure);
      if (!error.isMissing) problem = error;
    }
    if (mine !== listVersion.current) return;
    setLoadError(problem);
    setList(problem ? { mailboxes: [], legacy: false } : answer);
    edit(() => editingOf(answer.mailboxes[0]));
  }, [agentId, edit]);

  // Don't ignore responses after unmounting: a save closes the page, but must still update the agent in the store.
  useEffect(() => void load(), [load]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only another address starts a new lookup
  useEffect(() => {
    if (address === mailbox?.address || !MAILBOX_ADDRESS_PATTERN.test(address)) {
      // The result of the last lookup belongs to another address.
      setEditing((now) => ({ ...now, preset: null }));
      return;
    }
    let current = true;
    setPresetLoading(true);
    const timer = setTimeout(async () => {
      const preset = await getApi()!
        .mailPresets(address)
        .catch(() => null);
      if (!current) return;
      setPresetLoading(false);
      edit((now) => {
        if (now.serversTouched || isSameDomain(address, now.stored.address)) return { ...now, preset };
        // No servers were found, so show the fields in which the person can enter them.
        if (!preset) return { ...now, preset, advanced: true };
        const advanced = now.advanced || preset.source === 'guess';
        return { ...now, preset, draft: withPreset(now.draft, preset), advanced };
      });
    }, PRESET_WAIT_MS);
    return () => {
      current = false;
      clearTimeout(timer);
      setPresetLoading(false);
    };
  }, [address]);

  /** Updates the list immediately, and then reloads it from the service. */
  const changeList = async (next: Mailbox[]) => {
    listVersion.current += 1;
    const mine = listVersion.current;
    setList({ mailboxes: next, legacy });
    storeAgentMailboxes(agentId, next);
    const fresh = await getApi()!
      .listMailboxes(agentId)
      .catch(() => null);
    if (!fresh || mine !== listVersion.current) return;
    setList(fresh);
    storeAgentMailboxes(agentId, fresh.mailboxes);
  };

  /** Merges changes by others into the draft. Throws if the draft would overwrite them, to warn the person first. */
  const overOthers = async ({ id }: Mailbox): Promise<MailboxDraft> => {
    const fresh = await getApi()!
      .listMailboxes(agentId)
      .catch((failure) => {
        if (toApiError(failure).isMissing) return null;
        throw failure;
      });
    const found = fresh?.mailboxes.find((each) => each.id === id);
    if (!found) return draft;
    const stored = draftFromMailbox(found);
    const { stored: before } = editing;
    if (hasDraftConflict(before, draft, stored)) {
      setList(fresh);
      edit((now) =>
        now.selectedId === id ? { ...now, stored, draft: rebaseDraft(before, now.draft, stored) } : now,
      );
      throw new Error(translate('ac.overtaken', { what: translate('ac.page.mailSetup') }));
    }
    return rebaseDraft(before, draft, stored);
  };

  const write = async (): Promise<Mailbox> => {
    const api = getApi()!;
    const body = mailboxPayload(mailbox ? await overOthers(mailbox) : draft);
    if (legacy) return api.putMailbox(agentId, body);
    const made = mailbox ?? (lost.current && (await findMailbox(agentId, body.address)));
    if (made) return api.updateMailbox(agentId, made.id, body);
    try {
      return await api.createMailbox(agentId, body);
    } catch (failure) {
      const { isMissing, refused } = toApiError(failure);
      if (isMissing) return api.putMailbox(agentId, body);
      lost.current = !refused;
      throw failure;
    }
  };

  return {
    loaded: list !== null,
    loadError,
    mailboxes,
    legacy,
    selectedId,
    mailbox,
    draft,
    filled,
    valid,
    dirty: list !== null && mailboxDraftKey(draft) !== mailboxDraftKey(editing.stored),
    preset: editing.preset,
    presetLoading,
    advanced: editing.advanced,
    test: editing.test,
    testing,
    testError: editing.testError,

    reload: () => {
      setList(null);
      void load();
    },
    /** Opens a mailbox. Null or an unknown id starts a new one. */
    select: (id: string | null) => edit(() => editingOf(mailboxes.find((each) => each.id === id))),
    set: (change: Partial<MailboxDraft>) =>
      edit((now) => {
        const { draft, stored, serversTouched } = now;
        const { address } = change;
        const follows = address !== undefined && !serversTouched;
        return {
          ...now,
          draft: changeDraft(follows ? withServersFor(draft, address, stored) : draft, change),
          serversTouched: serversTouched || SERVER_FIELDS.some((field) => field in change),
          test: null,
          testError: null,
        };
      }),
    setAdvanced: (advanced: boolean) => setEditing((now) => ({ ...now, advanced })),

    runTest: async (): Promise<void> => {
      if (!valid || !filled) return;
      const api = getApi()!;
      const body = mailboxPayload(draft);
      edit((now) => ({ ...now, test: null, testError: null }));
      const mine = draftVersion.current;
      setTesting(true);
      let result: Pick<Editing, 'test' | 'testError'>;
      try {
        const test = !mailbox
          ? await api.testMailboxRaw(body)
          : legacy
            ? await api.testMailbox(agentId, body)
            : await api.testMailboxById(agentId, mailbox.id, body);
        result = { test, testError: null };
      } catch (failure) {
        result = { test: null, testError: errorText(failure) };
      }
      if (mine !== draftVersion.current) return;
      setTesting(false);
      setEditing((now) => ({ ...now, ...result }));
    },

    /** Saves the draft. `writtenOn` is true if the person has edited it during the save. These edits are kept. */
    save: async (): Promise<{ saved: Mailbox; writtenOn: boolean } | null> => {
      if (!filled) return null;
      const saved = await write();
      const writtenOn = latestDraft.current !== draft;
      const known = mailboxes.some(({ id }) => id === saved.id);
      void changeList(
        known ? mailboxes.map((each) => (each.id === saved.id ? saved : each)) : [...mailboxes, saved],
      );
      const stored = editingOf(saved);
      edit((now) => {
        // The form shows another mailbox by now.
        if (now.selectedId !== selectedId) return now;
        if (!writtenOn)
          return { ...stored, preset: now.preset, advanced: now.advanced, test: saved.test ?? null };
        const rest = rebaseDraft(draft, now.draft, stored.draft);
        return { ...now, selectedId: stored.selectedId, stored: stored.draft, draft: rest };
      });
      return { saved, writtenOn };
    },

    /** Deletes a mailbox, by default the selected one. */
    remove: async (id = selectedId): Promise<void> => {
      const gone = mailboxes.find((each) => each.id === id);
      if (!gone) return;
      if (legacy) await getApi()!.deleteMailbox(agentId);
      else await getApi()!.deleteMailboxById(agentId, gone.id);
      const rest = mailboxes.filter((each) => each !== gone);
      void changeList(rest);
      if (gone.id === selectedId) edit(() => editingOf(rest[0]));
    },
  };
}

export type MailboxEditor = ReturnType<typeof useMailboxEditor>;
