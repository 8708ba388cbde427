// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { watchWriting } from '@/lib/writing';
import { removeAgentLocally } from '@/store/agents/agents';
import { setBridge } from '@/store/state';
import { agent, openWorkspace } from '@/store/testing/workspace';
import { MainArea } from './main-area';

afterEach(cleanup);

test.each([true, false])(
  'after the last agent is deleted, the channel stays open only if the person is writing: %s',
  async (writes) => {
    setLanguage('en');
    const end = watchWriting();
    // Each case gets an organization of its own, org-true or org-false.
    openWorkspace({}, { agents: [agent('Mila')], contextOrgId: `org-${writes}` });
    setBridge(undefined);
    render(<MainArea />);
    const field = await screen.findByRole('textbox');
    field.focus();
    if (writes) fireEvent(field, new InputEvent('input', { bubbles: true }));
    // Without agents the setup wants to open. If the input event above counts as writing, it is
    // paused and the channel keeps its field; otherwise its card replaces the channel and the
    // field leaves the page.
    await act(async () => removeAgentLocally('Mila'));
    expect(field.isConnected).toBe(writes);
    expect(screen.queryByLabelText('Continue later') === null).toBe(writes);
    end();
  },
);
