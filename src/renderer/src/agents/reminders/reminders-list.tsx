/*
 * Shows an agent's reminders in a pane section, with dialogs to add, edit and delete them. The
 * list and its load error come from `useReminders`; two local states hold the reminder being
 * edited and the one about to be removed, and a dialog is open while its state is set. Dialog
 * results go back into the same hook: a save replaces the list, a deletion drops one entry, and
 * anything uncertain triggers a new load. While the list is still null and there is no error, only
 * the section's title is shown.
 */
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import type { Reminder } from '@/lib/api/reminders';
import { translate } from '@/lib/texts/translate';
import { useTimeText } from '@/runs/clock';
import { getApi } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { formatWhen } from '@/ui/dates';
import { PaneAddRow, PaneGroup, PaneItemRow, PaneSection } from '@/ui/pane-rows';
import { SectionEmpty, SectionError } from '@/ui/section-states';
import { toastFailure } from '@/ui/use-request';
import { reminderPlace, reminderPlaceLabel } from './place';
import { ReminderDialog } from './reminder-dialog';
import { useReminders } from './use-reminders';
import './texts';

interface ReminderRowProps {
  reminder: Reminder;
  onOpen: () => void;
  onRemove: () => void;
}

function ReminderRow({ reminder, onOpen, onRemove }: ReminderRowProps) {
  // The last part is `false` for reminders that the user didn't create. Filtering out falsy parts
  // before joining keeps a stray " · " out of the title.
  const title = [
    useTimeText(() => formatWhen(reminder.fire_at)),
    reminderPlaceLabel(reminderPlace(reminder)),
    reminder.created_by === 'user' && translate('reminders.byYou'),
  ];
  return (
    <PaneItemRow
      line
      lead={<Icon name="bell" />}
      title={title.filter(Boolean).join(' · ')}
      sub={reminder.note}
      tip={translate('reminders.open')}
      onClick={onOpen}
      end={<IconButton icon="trash" size="sm" label={translate('reminders.remove')} onClick={onRemove} />}
    />
  );
}

interface RemoveQuestionProps {
  agentId: string;
  name: string;
  reminder: Reminder;
  onClose: () => void;
  onRemoved: () => void;
  onFailed: () => void;
}

function RemoveQuestion({ agentId, name, reminder, onClose, onRemoved, onFailed }: RemoveQuestionProps) {
  // The row disappears only after the service has confirmed the deletion. The question closes
  // after a failure too, so trying again starts from the row.
  const remove = async () => {
    try {
      await getApi()!.deleteReminder(agentId, reminder.id);
      onRemoved();
      showToast({ title: translate('reminders.removed') });
    } catch (failure) {
      toastFailure('reminders.failed', failure);
      // After a failure it is unclear what the service still holds, so the parent loads the list
      // again instead of dropping the entry.
      onFailed();
    }
    onClose();
  };
  return (
    <ConfirmDialog
      title={translate('reminders.confirmTitle')}
      confirm={translate('reminders.remove')}
      onClose={onClose}
      onConfirm={remove}
    >
      {translate('reminders.confirmText', { name, when: formatWhen(reminder.fire_at), note: reminder.note })}
    </ConfirmDialog>
  );
}

/** Lists an agent's reminders. Each one wakes the agent once. */
export function AgentRemindersList({ agentId, agentName: name }: { agentId: string; agentName: string }) {
  const { reminders, error, load, replace, drop } = useReminders(agentId);
  // `'new'` opens an empty dialog and null means closed. The dialog itself takes null for a new
  // reminder, hence the conversion where it is rendered.
  const [edited, setEdited] = useState<Reminder | 'new' | null>(null);
  const [removed, setRemoved] = useState<Reminder | null>(null);
  const close = () => setEdited(null);
  // Shared by the empty state and the end of the list, which never appear together.
  const add = <PaneAddRow onClick={() => setEdited('new')}>{translate('reminders.add')}</PaneAddRow>;
  return (
    <PaneSection title={translate('reminders.title')}>
      {error && (
        <SectionError error={error} title={translate('reminders.loadFailed')} onRetry={() => void load()} />
      )}
      {!error && reminders?.length === 0 && (
        <>
          <SectionEmpty icon="bell" title={translate('state.remindersTitle')}>
            {translate('reminders.empty', { name })}
          </SectionEmpty>
          <PaneGroup>{add}</PaneGroup>
        </>
      )}
      {!error && reminders && reminders.length > 0 && (
        <PaneGroup>
          {reminders.map((reminder) => (
            <ReminderRow
              key={reminder.id}
              reminder={reminder}
              onOpen={() => setEdited(reminder)}
              onRemove={() => setRemoved(reminder)}
            />
          ))}
          {add}
        </PaneGroup>
      )}
      {edited && (
        <ReminderDialog
          agentId={agentId}
          agentName={name}
          reminder={edited === 'new' ? null : edited}
          onClose={close}
          onSaved={(saved) => {
            // `saved` is the complete list, not a single reminder: `replace` sorts it and swaps
            // out everything shown.
            replace(saved);
            close();
          }}
          onGone={() => {
            // The edited reminder no longer exists, so the dialog closes and the list is loaded
            // again to remove its row.
            close();
            void load();
          }}
        />
      )}
      {removed && (
        <RemoveQuestion
          agentId={agentId}
          name={name}
          reminder={removed}
          onClose={() => setRemoved(null)}
          onRemoved={() => drop(removed.id)}
          onFailed={() => void load()}
        />
      )}
    </PaneSection>
  );
}
