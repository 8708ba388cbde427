// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { test } from 'vitest';
import type { BoardCard } from '@/lib/records/board';
import { openWorkspace } from '@/store/testing/workspace';
import type { ConversationParts } from './conversation-parts';
import { BoardMatterPage } from './matter-page';
import './texts';

/**
 * A minimal card without agents or needs; its title is what the test looks for once loading works.
 */
const card: BoardCard = {
  id: 'c',
  title: 'Messe',
  state: 'waiting',
  agent_ids: [],
  needs: [],
  place: { kind: 'channel', channel_id: 'general' },
};

test('a matter shows an error when the board fails to load, and can be loaded again', async () => {
  let works = false;
  // The fake reads `works` at each call, so the same workspace can fail first and succeed later.
  openWorkspace({
    listBoard: async () => {
      if (!works) throw new Error('down');
      return [card];
    },
    boardHistory: async () => [],
  });
  // The parts are an empty object, and React throws on an undefined component, so this holds only
  // while the page renders none of them here.
  render(<BoardMatterPage cardId="c" parts={{} as ConversationParts} />);
  await screen.findByText('Das Board ließ sich nicht laden');
  // Must change before the click, as the click triggers the next load.
  works = true;
  fireEvent.click(screen.getByRole('button', { name: 'Erneut versuchen' }));
  await screen.findByRole('heading', { name: 'Messe' });
});
