import type { StageRect } from '@shared/ipc/kinds/stage';
import { AGENTS, ui, wait } from './ask';
import type { Spots } from './places';

const MAIL = [
  'Guten Tag Frau Lindner,',
  'vielen Dank für Ihre Anfrage zur Strandlaterne.',
  'Wir haben noch vierzehn Stück auf Lager.',
  'Der Versand dauert zwei bis drei Tage.',
  'Herzliche Grüße aus der Werkstatt',
];
const STEPS = ['Bestellungen lesen', 'Bestand abgleichen', 'Etiketten drucken', 'Kunden benachrichtigen'];

/** Returns a thin strip just above the free area. A card that points at the strip is placed below it. */
const strip = ({ free }: Spots, from: number, part: number): StageRect => ({
  x: free.x + Math.round(free.w * from),
  y: free.y - 4,
  w: Math.round(free.w * part),
  h: 2,
});

export async function research({ failure, free }: Spots, steps = 5): Promise<void> {
  const agent = AGENTS.research;
  const below = Math.round(free.h * 0.55);
  const rect = failure ?? { ...free, y: free.y + below, h: 140 };
  const tip = { kind: 'callout', id: 'tip', rect, side: 'top', ttl: 60 };
  const read = (count: number) =>
    ui(agent, { kind: 'progress', id: 'up', value: count / 5, label: `${count} von 5 Quellen gelesen` });

  await read(1);
  await ui(agent, { kind: 'highlight', id: 'area', rect, label: 'Darum geht es', tone: 'info', ttl: 60 });
  await ui(agent, { ...tip, text: 'Ich suche nach der **Ursache**.' });
  for (let step = 2; step <= steps; step++) {
    await wait(1200);
    const count = Math.min(step, 5);
    await read(count);
    if (count === 3) await ui(agent, { ...tip, text: 'Zwei Quellen nennen den **Drucker**.' });
    if (count === 5) await ui(agent, { ...tip, text: 'Gefunden: Das **Papier** fehlt.', tone: 'success' });
  }
}

export async function writing(places: Spots, pauseMs = 1100): Promise<void> {
  const agent = AGENTS.writing;
  const progress = { kind: 'progress', id: 'up', label: 'Schreibt die Antwort' };
  const mail = (sentences: number, label: string, tone: string) =>
    ui(agent, {
      kind: 'card',
      id: 'mail',
      title: 'Antwort an Frau Lindner',
      subtitle: 'Anfrage zur Strandlaterne',
      rect: strip(places, 0, 0.55),
      ttl: 120,
      body: [
        { type: 'text', text: MAIL.slice(0, sentences).join('\n') },
        { type: 'status', label, tone },
      ],
    });

  await ui(agent, { ...progress, value: null });
  await ui(agent, { kind: 'highlight', id: 'field', rect: places.composer, label: 'Kommt hierher', ttl: 60 });
  for (let sentences = 1; sentences <= MAIL.length; sentences++) {
    await mail(sentences, 'Schreibt …', 'info');
    await wait(pauseMs);
  }
  await ui(agent, { op: 'remove', id: 'field' });
  await ui(agent, { ...progress, value: 1 });
  await mail(MAIL.length, 'Fertig', 'success');
}

async function task(places: Spots, pauseMs = 1200): Promise<void> {
  const agent = AGENTS.task;
  const { taskRow: row } = places;
  if (row) await ui(agent, { kind: 'highlight', id: 'row', rect: row, tone: 'success', ttl: 60 });
  for (let done = 0; done <= STEPS.length; done++) {
    const value = done / STEPS.length;
    const label = `${done} von ${STEPS.length}`;
    const isLast = done === STEPS.length;
    await ui(agent, { kind: 'progress', id: 'up', value, label });
    await ui(agent, {
      kind: 'card',
      id: 'task',
      title: 'Versand für heute',
      rect: strip(places, 0.6, 0.4),
      ttl: 120,
      body: [
        {
          type: 'list',
          items: STEPS.map((title, at) =>
            at < done ? { title, trailing: '✓', tone: 'success' } : { title, trailing: '…', tone: 'neutral' },
          ),
        },
        isLast
          ? { type: 'status', label: 'Alles verschickt', tone: 'success' }
          : { type: 'progress', value, label },
      ],
    });
    if (!isLast) await wait(pauseMs);
  }
}

export const parallel = (places: Spots): Promise<unknown> =>
  Promise.all([
    research(places, 5),
    wait(500).then(() => writing(places, 1000)),
    wait(1000).then(() => task(places, 1100)),
  ]);
