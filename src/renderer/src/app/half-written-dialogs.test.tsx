// @vitest-environment happy-dom
import type { BolmBridge } from '@shared/bolm-bridge';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { ToastHost } from 'bolm-ui/toast';
import type { ReactElement } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { AgentColumn } from '@/agents/column/agent-column';
import { NewAgentWizard } from '@/agents/wizard/new-agent-wizard';
import { MemoryEditDialog } from '@/areas/memory/memory-edit-dialog';
import { CreateOrgDialog } from '@/frame/create-org-dialog';
import { NewChannelDialog } from '@/frame/new-channel-dialog';
import { McpServerAddDialog } from '@/integrations/mcp/setup/add-dialog';
import { McpServerSetupDialog } from '@/integrations/mcp/setup/setup-dialog';
import { ModuleConnectDialog } from '@/integrations/module-connect-dialog';
import type { ApiClient } from '@/lib/api/api-client';
import type { MemoryEntry } from '@/lib/records/memories';
import type { Channel } from '@/lib/records/messages';
import type { OrgDetail } from '@/lib/records/people';
import { setLanguage } from '@/lib/texts/translate';
import { ModuleSettingsDialog } from '@/modules/module-settings-dialog';
import { module } from '@/modules/testing';
import { InviteMembersDialog } from '@/settings/organisation/invite-dialog';
import { OrgProfileForm } from '@/settings/organisation/profile-form';
import { WordDialog } from '@/settings/privacy/word-dialog';
import { SaveBarOutlet, SaveBarProvider } from '@/settings/save-bar';
import { openColumnForm } from '@/store/place/column-form';
import { endRefusedSession } from '@/store/session/session-end';
import { setBridge } from '@/store/state';
import { agent, openWorkspace } from '@/store/testing/workspace';
import { ChannelEditDialog } from '@/ui/channel-edit-dialog';
import { SignInAgain } from '@/ui/section-states';
import './texts';
import '@/ui/texts';

/**
 * The elements below are built once with this mock, so the tests that check its calls clear it
 * first.
 */
const onClose = vi.fn();
/**
 * The promise doesn't settle, so a save stays under way until a test puts in another
 * implementation.
 */
const save = vi.fn(async (): Promise<never> => new Promise(() => {}));
const ledger = module('ledger', {
  auth: 'credentials',
  fields: [{ key: 'name', label: 'Name', type: 'text', required: true }],
});
const memory = { id: 'm', name: 'prices', description: 'd', content: 'c', type: 'user' } as MemoryEntry;
const types = [{ value: 'PERSON' as const, label: 'Person' }];

/**
 * The keys complete the test titles and let later tests pick a dialog by name. Only the elements
 * are shared: each `render` starts with fresh component state.
 */
const dialogs: Record<string, ReactElement> = {
  'a new channel': <NewChannelDialog onClose={onClose} />,
  'a channel': <ChannelEditDialog channel={{ id: 'c', name: 'team' } as Channel} onClose={onClose} />,
  'a new organisation': <CreateOrgDialog onClose={onClose} />,
  invitations: (
    <InviteMembersDialog orgId="o" orgName="Nord" canInviteAdmins onClose={onClose} onSent={() => {}} />
  ),
  'a memory entry': <MemoryEditDialog entry={memory} onClose={onClose} onSaved={() => {}} />,
  'a word': (
    <WordDialog
      title="Word"
      types={types}
      start={{ type: 'PERSON', text: '' }}
      field="Text"
      maxLength={80}
      canSave={() => true}
      describe={String}
      onSave={() => save()}
      onClose={onClose}
    />
  ),
  'an MCP server': <McpServerSetupDialog onClose={onClose} />,
  'an MCP server by its address': <McpServerAddDialog onClose={onClose} />,
  'a connection': <ModuleConnectDialog module={ledger} onClose={onClose} />,
  'a module': <ModuleSettingsDialog name="ledger" initial={ledger} onClose={onClose} />,
};

// Runs after a failed test too, so a dialog left open can't answer the queries of the next test.
afterEach(cleanup);

test.each(Object.entries(dialogs))('Escape asks before it discards unsaved text: %s', async (_, dialog) => {
  setLanguage('en');
  onClose.mockClear();
  openWorkspace({ getBolmModule: async () => ledger });
  // The awaited `act` lets the answers that a dialog loads on opening arrive before the test looks
  // for its fields.
  await act(async () => void render(dialog));
  // The key goes to whatever has the focus at that moment, so the second press can reach the
  // question instead of the field.
  const pressEscape = () =>
    act(async () => void fireEvent.keyDown(document.activeElement!, { key: 'Escape' }));
  // One changed field is enough to make the form count as edited, so the first text box serves for
  // every dialog.
  const [field] = screen.getAllByRole('textbox');
  fireEvent.change(field!, { target: { value: 'half' } });
  await pressEscape();
  expect(onClose).not.toHaveBeenCalled();
  // The first Escape opened the question whether to discard the text. The second one closes it and keeps the text.
  await pressEscape();
  expect([screen.queryByRole('alertdialog'), onClose.mock.calls]).toEqual([null, []]);
  // The third Escape opens the question again, which brings back the button to discard.
  await pressEscape();
  await act(async () => void fireEvent.click(screen.getByRole('button', { name: 'Discard' })));
  expect(onClose).toHaveBeenCalledOnce();
});

test('an organisation is created only once the person has discarded the unsaved edits in the agent column', async () => {
  const createOrg = vi.fn(async () => ({ id: 'o', name: 'Nord', slug: 'nord', role: 'owner' as const }));
  openWorkspace({ createOrg });
  await act(async () => void render(dialogs['a new organisation']!));
  // The mock only records the callback that it is given, so the test decides when the person
  // agrees.
  const ask = vi.fn<(go: () => void) => void>();
  // Registers a form with unsaved edits, as an open agent column would. `end` removes it, so that
  // it doesn't hold up later tests.
  const end = openColumnForm({ hasEdits: () => true, ask });
  const field = screen.getByRole('textbox');
  fireEvent.change(field, { target: { value: 'Nord' } });
  // The default action is prevented, because the key press would otherwise answer the question about unsaved edits.
  expect(fireEvent.keyDown(field, { key: 'Enter' })).toBe(false);
  expect(createOrg).not.toHaveBeenCalled();
  // Agrees to the question by calling the recorded callback, and only then may the request go out.
  await act(async () => ask.mock.lastCall![0]());
  expect(createOrg).toHaveBeenCalledOnce();
  end();
});

test.each(['a new channel', 'a channel', 'a new organisation'])(
  'the dialog for %s can’t be edited or closed while it is being saved',
  async (which) => {
    setLanguage('en');
    onClose.mockClear();
    // Does nothing until a save starts, which replaces it with the `reject` of that save. If Enter
    // started no save, no error would appear and the check for the alert would fail.
    let refuse = (_: Error) => {};
    const save = () => new Promise<never>((_, reject) => (refuse = reject));
    openWorkspace({
      createChannel: save,
      listChannels: async () => [],
      updateChannel: save,
      createOrg: save,
    });
    await act(async () => void render(dialogs[which]!));
    const [field] = screen.getAllByRole('textbox');
    fireEvent.change(field!, { target: { value: 'messe' } });
    // Enter submits the form, and the save then hangs until `refuse` is called.
    await act(async () => void fireEvent.keyDown(field!, { key: 'Enter' }));
    // Typing, Escape and Cancel are each tried while the save hangs, and none of them may have an
    // effect.
    for (const each of screen.getAllByRole('textbox')) fireEvent.change(each, { target: { value: 'more' } });
    fireEvent.keyDown(field!, { key: 'Escape' });
    fireEvent.click(screen.getByRole('button', { name: 'Cancel' }));
    // The save ends with an error, so the dialog has to remain and show it.
    await act(async () => refuse(new Error('No room')));
    expect(screen.getByRole('alert').textContent).toContain('No room');
    expect(onClose).not.toHaveBeenCalled();
    // Looks through the current values of the fields, so a text typed during the save would be
    // found here.
    expect(screen.queryByDisplayValue('more')).toBeNull();
  },
);

test.each(['a new channel', 'a channel', 'a new organisation', 'invitations', 'a memory entry', 'a word'])(
  'if saving %s fails after its dialog is gone, the person is notified',
  async (which) => {
    setLanguage('en');
    let refuse = (_: Error) => {};
    // The dialog for a word calls `save` through a function, so it gets this implementation
    // although its element was built earlier. The other dialogs reach the same mock through the
    // service methods below.
    save.mockReset().mockImplementation(() => new Promise((_, reject) => (refuse = reject)));
    openWorkspace({
      createChannel: save,
      listChannels: async () => [],
      updateChannel: save,
      createOrg: save,
      inviteOrgMember: save,
      getMemory: async () => ({ memory, revisions: [] }),
      updateMemory: save,
    });
    await act(async () => void render(dialogs[which]!));
    const [field] = screen.getAllByRole('textbox');
    // One value suits all six dialogs: invitations need an address, and the others accept it as
    // ordinary text.
    fireEvent.change(field!, { target: { value: 'ole@example.com' } });
    await act(async () => void fireEvent.keyDown(field!, { key: 'Enter' }));
    // For invitations, Enter only adds the address to the list.
    if (which === 'invitations') fireEvent.click(screen.getByRole('button', { name: /^Send/ }));
    // The dialog is removed while its save is still under way. The toast host is rendered
    // afterwards, so the message can't come from the dialog itself.
    cleanup();
    render(<ToastHost />);
    await act(async () => refuse(new Error(`No room for ${which}`)));
    // `getByText` throws if nothing matches, so it serves as the check. The name in the message
    // keeps a notice from another run from passing for this one.
    screen.getByText(new RegExp(`No room for ${which}`));
  },
);

/**
 * One example for each kind of place that can hold unsaved edits: dialogs, settings with a save
 * bar, the agent column and the wizard.
 */
const forms: Record<string, ReactElement> = {
  'a dialog': dialogs['a new organisation']!,
  'a connection': dialogs['a connection']!,
  'the settings': (
    <SaveBarProvider>
      <OrgProfileForm
        org={{ id: 'o', name: 'Nord', slug: 'nord' } as OrgDetail}
        canAdmin
        onChange={() => {}}
      />
      <SaveBarOutlet />
    </SaveBarProvider>
  ),
  'an agent’s page': <AgentColumn agentId="nora" page="job" n={1} />,
  'a new agent': <NewAgentWizard prefill={{ job: 'Sorts the post' }} />,
};

// The session is refused while a form has edits, and signing out must wait until the form is gone.
// In between, the test tries what could end the wait too early: a save, an emptied field and the
// button to sign in again.
test.each(Object.entries(forms))('a session that has ended waits for unsaved edits: %s', async (_, form) => {
  setLanguage('en');
  const status = async () => null;
  const api: object = { getAgent: async () => agent('nora'), claudeStatus: status, codexStatus: status };
  // The service answers only what the forms load, and has no method for saving.
  openWorkspace(api as Partial<ApiClient>, { agents: [agent('nora')] });
  const logout = vi.fn();
  // The bridge has nothing but `logout`, whose calls show whether the person has been signed out.
  setBridge({ logout } as unknown as BolmBridge);
  const { unmount } = render(form);
  const [field] = await screen.findAllByRole('textbox');
  fireEvent.change(field!, { target: { value: 'half' } });
  // From here on a sign-out is due, and only the text `half` holds it back.
  endRefusedSession();
  // Neither a failed save nor an emptied field signs the person out.
  const save = screen.queryByRole('button', { name: /Save/ });
  // Not every form shows such a button, so this step is skipped where there is none.
  if (save) await act(async () => void fireEvent.click(save));
  expect(logout).not.toHaveBeenCalled();
  fireEvent.change(field!, { target: { value: '' } });
  expect(logout).not.toHaveBeenCalled();
  // The field was just emptied, so it is filled again to give the button below edits to ask about.
  fireEvent.change(field!, { target: { value: 'whole' } });
  // The button asks about the edits first.
  render(<SignInAgain />);
  await act(async () => void fireEvent.click(screen.getByText('Sign in again')));
  expect(logout).not.toHaveBeenCalled();
  // With the form its edits are gone, so the sign-out that was waiting goes through, and it does
  // so once although it was requested twice.
  unmount();
  expect(logout).toHaveBeenCalledOnce();
});
