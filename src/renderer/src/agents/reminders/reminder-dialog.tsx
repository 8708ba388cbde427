/*
 * Shows a form that creates or edits a reminder and saves it through the API. Each render derives
 * a patch and the first validation problem from the input, and these decide whether saving is
 * possible. Before an update, and before repeating a creation that got no answer, the service's
 * current list is fetched and compared. Success passes a list of reminders to `onSaved`; a 404 or
 * 409 ends in `onGone`.
 */
import { Button } from 'bolm-ui/button';
import { Dialog } from 'bolm-ui/dialog';
import { Select } from 'bolm-ui/select';
import { TextArea, TextField } from 'bolm-ui/text-field';
import { showToast } from 'bolm-ui/toast';
import { useRef, useState } from 'react';
import type { ApiClient } from '@/lib/api/api-client';
import { toApiError } from '@/lib/api/api-error';
import type { Reminder, ReminderBody } from '@/lib/api/reminders';
import { translate } from '@/lib/texts/translate';
import { getApi, getState } from '@/store/state';
import { conflictError } from '@/ui/save/conflict-error';
import { usePatchForm } from '@/ui/save/patch-form';
import { useDiscardQuestion } from '@/ui/use-discard-question';
import { toastFailure } from '@/ui/use-request';
import { reminderFormInit, reminderPatch, toIsoTime, toLocalDateTimeInput, validateReminder } from './form';
import { reminderOptionLabel, reminderPlaceOptions } from './place';
import './reminders.css';
import './texts';

/**
 * The keys are those of the form's fields, so a conflict can name the fields concerned.
 */
const FIELD_NAMES = {
  fireAt: 'reminders.edit.when',
  note: 'reminders.edit.note',
  place: 'reminders.edit.place',
} as const;

/**
 * Serves two purposes: it disables saving when nothing has changed, and it recognises an already
 * stored reminder that equals the form.
 */
const isEmpty = (patch: object) => Object.keys(patch).length === 0;

interface ReminderDialogProps {
  agentId: string;
  agentName: string;
  /** The reminder to edit; null to create one. */
  reminder: Reminder | null;
  onClose: () => void;
  onSaved: (reminders: Reminder[]) => void;
  /** Called if the reminder no longer exists, because it has fired or was deleted. */
  onGone: () => void;
}

export function ReminderDialog(props: ReminderDialogProps) {
  const { agentId, agentName: name, reminder, onClose, onSaved, onGone } = props;
  // Computed once from a snapshot of the channels, so the options don't shift while the dialog is
  // open. `initial` must stay fixed too, because the patch includes the place only if it differs
  // from it.
  const [{ options, initial }] = useState(() => reminderPlaceOptions(getState().channels, agentId, reminder));
  /** The version of the reminder on which the person's edits are based. */
  const [stored, setStored] = useState(reminder);
  /** When the dialog was opened. The suggested time depends on it, and so doesn't change at midnight. */
  const [opened] = useState(() => new Date());
  // The base values follow `stored`, so after a conflict they come from the newest version.
  const edits = usePatchForm(reminderFormInit(stored, initial, opened));
  const form = edits.value!;
  // Keeps the error hidden until the first input or a failed attempt to save, and tells the
  // discard question whether there is input to lose.
  const [touched, setTouched] = useState(false);
  const [busy, setBusy] = useState(false);
  /** Whether an attempt to create the reminder got no response. It may have been stored. */
  const lost = useRef(false);
  // Closing the dialog goes through `leave` and is ignored while busy. The cancel button calls
  // `onClose` directly.
  const { leave, question } = useDiscardQuestion(touched, busy);
  const set: typeof edits.set = (field, value) => {
    // Ignore input during a save: the dialog closes after it, and the input would be lost.
    if (busy) return;
    edits.set(field, value);
    setTouched(true);
  };
  const patch = reminderPatch(form, stored, initial);
  const problem = validateReminder(form);
  const shown = touched ? problem : null;
  // Any problem that isn't about the note marks the time field as invalid, so a new kind of
  // problem needs a decision here.
  const aboutNote = shown === 'reminders.edit.noteMissing' || shown === 'reminders.edit.noteTooLong';

  const create = async (api: ApiClient) => {
    // The extra request is made only after an unanswered attempt; a first attempt creates at once.
    const known = lost.current ? await api.listReminders(agentId) : [];
    // Passing `form.place` as the initial place leaves the place out of the comparison. The
    // trimmed note and the minute must match: 09:00:00 equals a stored 09:00:30.
    const isStored = known.some((each) => isEmpty(reminderPatch(form, each, form.place)));
    // The cast holds because a patch without a stored reminder has all fields, and `save` has
    // already ruled out an invalid time.
    return isStored ? known : api.createReminder(agentId, patch as ReminderBody);
  };
  /** Saves the edits. Throws if the agent has changed the same fields in the meantime. */
  const update = async (api: ApiClient, { id }: Reminder) => {
    // If the reminder is missing from the list, the update is still sent, and the service's answer
    // decides what happens.
    const newest = (await api.listReminders(agentId)).find((each) => each.id === id);
    const fields = newest ? edits.conflictsWith(reminderFormInit(newest, initial)) : [];
    // `stored` is replaced before throwing, so the next attempt is compared with the version that
    // caused the conflict.
    if (newest && fields.length > 0) {
      setStored(newest);
      throw conflictError(fields.map((field) => translate(FIELD_NAMES[field])));
    }
    return api.updateReminder(agentId, id, patch);
  };
  const save = async () => {
    // Validate again, since the chosen time may have passed while the dialog was open.
    if (busy || validateReminder(form)) return setTouched(true);
    setBusy(true);
    try {
      const api = getApi()!;
      const reminders = reminder ? await update(api, reminder) : await create(api);
      showToast({ title: translate(reminder ? 'reminders.saved' : 'reminders.created') });
      // `busy` stays true after success, which blocks further input and a second save until the
      // caller closes the dialog.
      onSaved(reminders);
    } catch (failure) {
      const { refused, status } = toApiError(failure);
      const isGone = status === 404 || status === 409;
      // For a reminder that is gone, the toast gets the edited note so that the text can be
      // copied. It is undefined if the note wasn't changed.
      toastFailure('reminders.failed', failure, isGone ? patch.note : undefined);
      setBusy(false);
      // Matters for creation only, and stays set while the dialog is open, so each later attempt
      // checks the list first.
      if (!reminder && !refused) lost.current = true;
      if (isGone) onGone();
    }
  };

  const intro = translate('reminders.edit.intro', { name });
  return (
    <Dialog
      title={translate(reminder ? 'reminders.edit.title' : 'reminders.edit.newTitle')}
      description={
        reminder?.created_by === 'agent' ? `${intro} ${translate('reminders.edit.takeOver')}` : intro
      }
      size="sm"
      asks
      onClose={() => busy || leave(onClose)}
      footer={
        <>
          <Button variant="ghost" disabled={busy} onClick={onClose}>
            {translate('cancel')}
          </Button>
          <Button
            variant="primary"
            loading={busy}
            disabled={problem !== null || isEmpty(patch)}
            onClick={() => void save()}
          >
            {translate('save')}
          </Button>
        </>
      }
    >
      <div className="reminder-form">
        <TextField
          type="datetime-local"
          max="9999-12-31T23:59"
          label={translate('reminders.edit.when')}
          value={toLocalDateTimeInput(form.fireAt)}
          aria-invalid={shown !== null && !aboutNote}
          onChange={(event) => set('fireAt', toIsoTime(event.target.value))}
        />
        <TextArea
          data-autofocus
          label={translate('reminders.edit.note')}
          placeholder={translate('reminders.edit.notePlaceholder', { name })}
          value={form.note}
          aria-invalid={aboutNote}
          onChange={(event) => set('note', event.target.value)}
        />
        <Select
          label={translate('reminders.edit.place')}
          value={form.place}
          options={options.map((option) => ({ value: option.value, label: reminderOptionLabel(option) }))}
          onChange={(place) => set('place', place)}
        />
        {shown && (
          <p className="bw-hint" data-tone="error" role="alert">
            {translate(shown)}
          </p>
        )}
        {question}
      </div>
    </Dialog>
  );
}
