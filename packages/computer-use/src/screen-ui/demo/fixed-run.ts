import { executeRequest } from '../../executor/executor';
import { AGENTS, log, requestOf, wait } from './ask';
import { elementRect } from './places';
import { shoot } from './shoot';

/** Sends a request through all checks and into the log, like those of a real agent. */
async function step(label: string, args: object): Promise<void> {
  const outcome = await executeRequest(requestOf(AGENTS.research, args), () => null);
  log(`${label}:`, JSON.stringify(outcome));
}

/** Shows one element of each kind beside the sign-in form. */
export async function playFixedRun(): Promise<void> {
  await wait(3000);
  const email = (await elementRect('input[type=email]')) ?? { x: 420, y: 300, w: 360, h: 34 };
  const password = (await elementRect('input[type=password]')) ?? { x: 420, y: 380, w: 360, h: 34 };
  log('targets', JSON.stringify({ email, password }));

  const field = { kind: 'highlight', id: 'field', label: 'Hier anmelden', ttl: 60 };
  const tip = { kind: 'callout', id: 'tip', ttl: 60 };
  await step('highlight', { ...field, rect: email });
  await wait(1500);
  await step('callout', { ...tip, rect: email, text: 'Gib hier deine **E-Mail-Adresse** ein.' });
  await wait(2000);

  await step('highlight', { ...field, rect: password });
  await step('callout', { ...tip, rect: password, text: 'Und hier dein **Passwort**.' });
  await wait(150);
  await shoot('moving');
  await wait(1500);
  await shoot('moved');

  await step('progress', { kind: 'progress', id: 'up', value: 0.6, label: 'Angebote vergleichen' });
  await wait(1000);
  await step('card', {
    kind: 'card',
    id: 'card',
    title: 'Reise nach Lissabon',
    subtitle: 'Drei Angebote verglichen',
    ttl: 120,
    body: [
      {
        type: 'facts',
        items: [
          { label: 'Hinflug', value: 'Fr, 12. Juni, 08:40' },
          { label: 'Preis', value: '214 €' },
        ],
      },
      { type: 'status', label: 'Wartet auf dein Ja', tone: 'info' },
    ],
  });
  await wait(1000);
  const picture = wait(1500).then(() => shoot('all'));
  await step('ask', {
    kind: 'ask',
    ttl: 20,
    text: 'Soll ich die Anfrage an das Hotel **jetzt** abschicken?',
    actions: [
      { id: 'send', label: 'Abschicken', style: 'primary' },
      { id: 'later', label: 'Später', style: 'secondary' },
    ],
  });
  await picture;
  await step('clear', { op: 'clear' });
}
