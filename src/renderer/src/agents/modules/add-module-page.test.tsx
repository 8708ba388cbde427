// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { readAgentModule } from '@/lib/readers/modules';
import { setLanguage } from '@/lib/texts/translate';
import { agent, openWorkspace } from '@/store/testing/workspace';
import { ToastProvider } from '@/ui/toast-provider';
import { AgentAddModulePage } from './add-module-page';

afterEach(cleanup);

// Nine candidates are just enough for the search field to appear. Adding one leaves eight, so the
// field goes while its text is still held in the page's state.
test('the search finds modules that aren’t enabled, and stops filtering once its field disappears', async () => {
  setLanguage('en');
  let modules = Array.from(
    { length: 9 },
    (_, i) =>
      readAgentModule({
        module_name: `m${i}`,
        display_name: `Module ${i}`,
        connected: i !== 3,
        org_active: i !== 3,
      })!,
  );
  openWorkspace({
    getConnections: async () => ({ modules }),
    updateConnections: async (_agent, body) => {
      modules = modules.map((each, i) => ({ ...each, enabled: body.modules[i]?.enabled ?? false }));
    },
  });
  // The asynchronous `act` lets the loading of the modules finish before the first query looks at
  // the page.
  await act(async () => {
    render(
      <ToastProvider>
        <AgentAddModulePage agent={agent('nora')} />
      </ToastProvider>,
    );
  });
  const search = (value: string) => fireEvent.change(screen.getByRole('textbox'), { target: { value } });
  // Module 3 is neither connected nor allowed by the organisation. The page lists such a module
  // only during a search.
  search('module 3');
  expect(screen.getByText('Not enabled')).toBeTruthy();
  // Only people who manage the organisation can connect the module.
  expect(screen.queryByRole('button', { name: 'Connect' })).toBeNull();

  search('module 5');
  await act(async () => fireEvent.click(screen.getByRole('button', { name: 'Add' })));
  expect(screen.queryByRole('textbox')).toBeNull();
  // Module 1 doesn't match "module 5", so seeing it proves that the leftover text no longer
  // filters.
  expect(screen.getByText('Module 1')).toBeTruthy();
});
