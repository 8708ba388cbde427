import type { MemoryEntry } from '@/lib/api/memory';

const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000).toISOString();

type Seed = [agent: string, name: string, description: string, content: string, days: number];

const WORKSHOP: Seed[] = [
  [
    'a_nora',
    'anrede-kundinnen',
    'Kundinnen und Kunden werden geduzt',
    'Seit Januar duzen wir alle, außer Behörden.',
    3,
  ],
  [
    'a_nora',
    'rueckgabe-frist',
    'Rückgabe ist 30 Tage lang möglich',
    'Ab dem Tag der Lieferung, nicht der Bestellung.',
    9,
  ],
  [
    'a_nora',
    'cafe-husum',
    'Das Café Husum hat 14 Strandlaternen',
    'Ansprechpartnerin ist Frau Petersen.',
    21,
  ],
  ['a_mats', 'messingrohr-lieferant', 'Messingrohr kommt dienstags', 'Bestellen bis Freitag, zwölf Uhr.', 5],
];
const CLUB: Seed[] = [
  ['a_skip', 'force-five', 'Nobody rows above force 5', 'Agreed after two boats were swamped.', 3],
];

export const memories = (org: string | null): MemoryEntry[] =>
  (({ org_nordlicht: WORKSHOP, org_riverside: CLUB })[org ?? ''] ?? []).map(
    ([agent, name, description, content, days]) => ({
      id: `mem_${name}`,
      name,
      type: 'fact',
      description,
      content,
      confidence: 'high',
      origin: { type: 'agent', agent_id: agent },
      updated_by: null,
      created_at: daysAgo(days),
      updated_at: daysAgo(days),
      version: 1,
      revision_count: 0,
    }),
  );
