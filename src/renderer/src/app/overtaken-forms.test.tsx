// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { ToastHost } from 'bolm-ui/toast';
import type { ReactElement } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { ReminderDialog } from '@/agents/reminders/reminder-dialog';
import { MemoryEditDialog } from '@/areas/memory/memory-edit-dialog';
import { MemoryForm } from '@/areas/memory/settings/memory-form-page';
import type { ApiClient } from '@/lib/api/api-client';
import type { MemoryEntry } from '@/lib/records/memories';
import type { Channel } from '@/lib/records/messages';
import type { OrgDetail } from '@/lib/records/people';
import { setLanguage } from '@/lib/texts/translate';
import { ModuleSettingsDialog } from '@/modules/module-settings-dialog';
import { module } from '@/modules/testing';
import { OrgProfileForm } from '@/settings/organisation/profile-form';
import { SaveBarOutlet, SaveBarProvider } from '@/settings/save-bar';
import { openWorkspace } from '@/store/testing/workspace';
import { ChannelEditDialog } from '@/ui/channel-edit-dialog';
import '@/areas/memory/texts';
import '@/conversation/texts';
import '@/settings/texts';
import '@/ui/texts';

afterEach(cleanup);

/**
 * One day ahead of the moment the module loads (86,400,000 ms), so the reminder is still due in
 * the future whenever the test runs.
 */
const TOMORROW = new Date(Date.now() + 86_400_000).toISOString();
const nothing = () => {};
/** Never responds, because the test only checks that it is called. */
const save = vi.fn(() => new Promise<never>(() => {}));
/**
 * The provider has to enclose both the form and the outlet, because the test looks for the Save
 * button on the whole screen.
 */
const inSettings = (form: ReactElement) => (
  <SaveBarProvider>
    {form}
    <SaveBarOutlet />
  </SaveBarProvider>
);

const memory = { id: 'm', name: 'prices', description: 'd', type: 'user', confidence: 'confirmed' };
/**
 * Two versions of a record differ only in the text passed in, so the form can report a change in
 * exactly one field.
 */
const memoryWith = (content: string) => ({ ...memory, content }) as MemoryEntry;
const channelWith = (topic: string) => ({ id: 'c', kind: 'channel', name: 'shop', topic }) as Channel;
const orgWith = (name: string) => ({ id: 'o', name, slug: 'nord' }) as OrgDetail;
const moduleWith = (value: string) =>
  module('ledger', {
    auth: 'credentials',
    connected: true,
    status: 'connected',
    source: 'org',
    fields: [{ key: 'url', label: 'Address', type: 'text', required: false, value }],
  });
/**
 * The time is the same in each version, so that only the note counts as changed.
 */
const reminderWith = (note: string) => ({
  id: 'r',
  note,
  fire_at: TOMORROW,
  created_by: 'agent',
});

interface Case {
  form: ReactElement;
  /**
   * The visible label of the edited field. It also goes unescaped into the regular expression for
   * the warning, so it must not contain special characters.
   */
  field: string;
  /**
   * Builds a server whose read method returns the record with these words and whose write method
   * is the shared `save`.
   */
  service: (words: string) => object;
}

const memoryService = (words: string) => ({
  getMemory: async () => ({ memory: memoryWith(words), revisions: [] }),
  updateMemory: save,
});

const forms: Record<string, Case> = {
  'a memory entry': {
    form: <MemoryEditDialog entry={memoryWith('old')} onClose={nothing} onSaved={nothing} />,
    field: 'Content',
    service: memoryService,
  },
  'a memory entry in the settings': {
    form: inSettings(<MemoryForm entry={memoryWith('old')} onCancel={nothing} onSaved={nothing} />),
    field: 'Content',
    service: memoryService,
  },
  'a channel’s topic': {
    form: <ChannelEditDialog channel={channelWith('old')} onClose={nothing} />,
    field: 'Topic',
    // This case reads the channel through the whole list, so the stub answers with a list of one.
    service: (words) => ({ listChannels: async () => [channelWith(words)], updateChannel: save }),
  },
  'an organisation’s name': {
    form: inSettings(<OrgProfileForm org={orgWith('old')} canAdmin onChange={nothing} />),
    field: 'Name',
    service: (words) => ({ getOrg: async () => orgWith(words), updateOrg: save }),
  },
  'a module’s address': {
    form: <ModuleSettingsDialog name="ledger" initial={moduleWith('old')} onClose={nothing} />,
    field: 'Address',
    service: (words) => ({ getBolmModule: async () => moduleWith(words), saveModuleConfig: save }),
  },
  'a reminder': {
    form: (
      <ReminderDialog
        agentId="a"
        agentName="Nora"
        reminder={reminderWith('old')}
        onClose={nothing}
        onSaved={nothing}
        onGone={nothing}
      />
    ),
    field: 'Note',
    service: (words) => ({ listReminders: async () => [reminderWith(words)], updateReminder: save }),
  },
};

test.each(Object.entries(forms))(
  'saving first warns of a change that somebody else has made in the meantime: %s',
  async (_, { form, field, service }) => {
    setLanguage('en');
    // Drops the calls of the previous case but keeps the implementation that never resolves.
    save.mockClear();
    // At first the server holds the same text as the form, so nothing counts as changed yet.
    openWorkspace(service('old') as Partial<ApiClient>);
    await act(
      async () =>
        void render(
          <>
            {form}
            <ToastHost />
          </>,
        ),
    );
    // The person's edit is based on "old". From the next line on, the server says "theirs", so all
    // three texts differ.
    fireEvent.change(screen.getByLabelText(field), { target: { value: 'mine' } });
    // Swaps the service under the open form, which isn't told about it. It can only notice by
    // reading the record again when saving.
    openWorkspace(service('theirs') as Partial<ApiClient>);
    const press = () => act(async () => void fireEvent.click(screen.getByRole('button', { name: /^Save/ })));
    await press();
    // For the channel, for example, this matches "Changed elsewhere: Topic."
    await screen.findByText(new RegExp(`Changed elsewhere: ${field}\\.`));
    // The first press may only warn. A write here would overwrite the other person's text unseen.
    expect(save).not.toHaveBeenCalled();
    expect(screen.getByDisplayValue('mine')).toBeTruthy();
    // Pressing again after the warning confirms the overwrite, so this time the text is sent.
    await press();
    await waitFor(() => expect(save).toHaveBeenCalledOnce());
    // The write methods take different arguments, so the test searches all of them as one string.
    expect(JSON.stringify(save.mock.lastCall)).toContain('mine');
  },
);
