/*
 * Keeps the state of one action's card and carries out the person's decision. Edits are stored as
 * text under the message's id, so they outlive the card, while the open fields, hints and running
 * request live only as long as it does. `accept` and `dismiss` run one at a time and turn the
 * result into a hint, a field error or a toast. The action itself changes through
 * `patchSetupAction`; once it is no longer pending, effects close the fields and discard the
 * edits.
 */
import { isStatusPhrase } from 'bolm-ui/errors';
import { showToast, withdrawError } from 'bolm-ui/toast';
import { useEffect, useMemo, useRef, useState } from 'react';
import { readKeptFields, useKeptText } from '@/composer/use-kept-text';
import { NO_RESPONSE } from '@/lib/api/api-error';
import type { SetupAction } from '@/lib/records/setup';
import { hasText, type TextKey, translate } from '@/lib/texts/translate';
import {
  dismissSetupAction,
  patchSetupAction,
  type SetupActionHandlers,
  setupActionComplete,
  setupActionEdits,
  setupActionSide,
  setupErrorKey,
} from '@/store/sending/setup-actions';
import { getApi, getState } from '@/store/state';
import { errorText } from '@/ui/errors';
import { openSetupFlow } from './open-setup-flow';
import { runSetupAction, setupSnapshot } from './run-action';

/**
 * How long a running action waits before its state is requested again.
 */
const REREAD_MS = 20_000;

interface SetupFailure {
  code?: string | null;
  message?: string;
  status?: unknown;
}

/**
 * Prefers the text for a known code, then the message that came with the failure, unless there was
 * no response or the message merely repeats an HTTP status. A failure without a status gets the
 * general text: an unknown code alone ends there.
 */
export function setupErrorText({ code, message, status }: SetupFailure): string {
  const key = setupErrorKey(code);
  if (key && hasText(key)) return translate(key);
  if (message && status !== NO_RESPONSE && !isStatusPhrase(message)) return message;
  return status === undefined ? translate('setupCard.error.internal') : errorText({ status, message });
}

interface SetupCardAction {
  /** The id of the message that contains the action. */
  id: string;
  channelId: string;
  action: SetupAction;
}

/** Requests the action's state again, because the live event about a change can get lost. */
function useReread({ id, channelId, action }: SetupCardAction): void {
  const { state } = action;
  const waits = state === 'running';
  // A running action is read once after the delay, and a pending one that is completed on this
  // side at once. Others aren't read.
  const asks = waits || (state === 'pending' && setupActionSide(action) === 'client');
  useEffect(() => {
    if (!asks) return;
    let gone = false;
    const read = async () => {
      const answer = await getApi()
        ?.getSetupAction(id)
        .catch(() => null);
      // The answer may arrive after the card has gone or the state has changed, and must not
      // overwrite newer data then. A failed request passes undefined as the patch.
      if (!gone) patchSetupAction(channelId, id, answer?.action);
    };
    const timer = setTimeout(() => void read(), waits ? REREAD_MS : 0);
    return () => {
      gone = true;
      clearTimeout(timer);
    };
  }, [asks, waits, id, channelId]);
}

/** Handles what the person does with an action's card: edit its fields, accept it or dismiss it. */
export function useSetupAction(card: SetupCardAction) {
  const { id, channelId, action } = card;
  const [written, write] = useKeptText(`setup:${id}`);
  const edits = useMemo(() => readKeptFields(written), [written]);
  /** True once the fields were opened, false once they were closed; null if neither has happened yet. */
  const [chosen, setOpen] = useState<boolean | null>(null);
  // The person's own choice comes first. Before that, the fields are open for a new organisation
  // or if there are kept edits.
  const open = chosen ?? (action.type === 'create_org' || written !== '');
  const [nameError, setNameError] = useState('');
  const [hint, setHint] = useState<TextKey | null>(null);
  const [running, setRunning] = useState<'accept' | 'dismiss' | null>(null);
  // A ref changes at once, whereas `running` changes with the next render. A quick second click
  // would still see the old value.
  const busy = useRef(false);
  useReread(card);

  const isPending = action.state === 'pending';
  // Also runs if the action was decided elsewhere. The toast of an earlier failure is withdrawn by
  // the id that `showFailure` gave it.
  useEffect(() => {
    if (isPending) return;
    setHint(null);
    setOpen(false);
    withdrawError(id);
  }, [isPending, id]);
  const over = !isPending && written !== '';
  useEffect(() => {
    if (over) write('');
  }, [over, write]);

  const ops: SetupActionHandlers = {
    decide: (...request) => getApi()!.decideSetupAction(...request),
    complete: (...request) => getApi()!.completeSetupAction(...request),
    openFlow: openSetupFlow,
    snapshot: (flow) => setupSnapshot(flow, action.org_id ?? getState().contextOrgId),
    apply: (patch) => patchSetupAction(channelId, id, patch),
  };
  // `work` has to resolve even when the request fails, because the lines after it release the card
  // for the next attempt.
  const runExclusively = async (what: 'accept' | 'dismiss', work: () => Promise<void>) => {
    if (busy.current) return;
    busy.current = true;
    setRunning(what);
    setHint(null);
    await work();
    busy.current = false;
    setRunning(null);
  };
  const showFailure = (failure: SetupFailure) =>
    showToast({
      tone: 'error',
      title: translate('setupCard.failedToast'),
      description: setupErrorText(failure),
      failed: id,
    });

  const accept = () => {
    // An incomplete action isn't sent. The fields open so that the error is visible where the
    // person can correct it.
    if (!setupActionComplete(action, edits)) {
      setOpen(true);
      setNameError(translate('setupCard.field.required'));
      return;
    }
    void runExclusively('accept', async () => {
      const result = await runSetupAction(ops, id, action, setupActionEdits(action, edits));
      if (result.kind === 'decided') setOpen(false);
      else if (result.kind === 'not_done') setHint(result.hint);
      else if (result.field) {
        setOpen(true);
        setNameError(setupErrorText(result));
      } else showFailure(result);
    });
  };
  const dismiss = () =>
    void runExclusively('dismiss', async () => {
      const result = await dismissSetupAction(ops, id);
      if (result.kind === 'error') showFailure(result);
    });
  const edit = (field: string, value: string) => {
    // Builds on the earlier edits, so a new description keeps a changed name. The text is the same
    // JSON that `readKeptFields` reads back.
    write(JSON.stringify({ ...edits, [field]: value }));
    setNameError('');
  };
  /** Whether the first field gets the focus: not if the person comes back to fields that they have begun to fill in. */
  const takesFocus = chosen !== null || written === '';
  return { edits, edit, open, setOpen, takesFocus, nameError, hint, running, accept, dismiss };
}
