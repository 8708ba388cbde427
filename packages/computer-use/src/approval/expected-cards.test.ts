/*
 * Checks which card answers a question when several cards have equal content. Both tests register
 * a question with expectCard, pass cards to recogniseCard and look at the id that `seen` resolves
 * with.
 */
import { expect, test } from 'vitest';
import { expectCard, recogniseCard } from './expected-cards';

test('a question is not matched with an equal card that was in the chat before it', async () => {
  const question = { agent_id: 'a-1', tool: 'os_run_command', summary: 'Befehl: ls', device_name: 'PC' };
  // No question is expected yet, so this only marks the id `before` as known, and its later
  // `approved` event is skipped.
  recogniseCard({ ...question, id: 'before', state: 'pending' });
  const { seen } = expectCard(question, 1000);
  recogniseCard({ ...question, id: 'before', state: 'approved' });
  recogniseCard({ ...question, id: 'own', state: 'denied' });
  expect(await seen).toMatchObject({ id: 'own' });
});

test('a card that asks a colleague the same is ignored', async () => {
  const question = { agent_id: 'a-2', tool: 'os_run_command', summary: 'Befehl: ls', device_name: 'PC' };
  const { seen } = expectCard({ ...question, user_id: 'me' }, 1000);
  recogniseCard({ ...question, id: 'theirs', state: 'approved', user_id: 'colleague' });
  recogniseCard({ ...question, id: 'mine', state: 'denied', user_id: 'me' });
  expect(await seen).toMatchObject({ id: 'mine' });
});
