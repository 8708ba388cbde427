/*
 * Builds the demo's agents from a common set of defaults. The first call of `agent` fixes the home
 * and language, and the second adds what is particular to one agent. The resulting ids, such as
 * `a_nora` for the slug `nora`, are what cards and seeded runs refer to, so renaming a slug means
 * changing those too.
 */
import type { AgentRow, Home, Lang } from '../world/types';

/**
 * `more` is spread last and replaces whole fields without merging them. That is why a sleeping
 * agent's `status` must repeat `current_activity`.
 */
const agent =
  (home: Home, lang: Lang) =>
  (slug: string, name: string, job: string, more: Partial<AgentRow> = {}): AgentRow => ({
    id: `a_${slug}`,
    name,
    slug,
    job,
    instructions: job,
    is_active: true,
    runtime: 'zavi',
    avatar_color: null,
    icon: null,
    voice: null,
    voice_effective: 'alma',
    os_access: 'off',
    os_device_id: null,
    desktop_access: false,
    device_access: [],
    environment_access: false,
    triggers: [],
    mailbox: null,
    mailboxes: [],
    status: { state: 'idle', current_activity: null },
    lang,
    ...home,
    ...more,
  });

const workshop = agent({ org_id: 'org_nordlicht', owner_id: 'u_mira' }, 'de');
const club = agent({ org_id: 'org_riverside', owner_id: 'u_sofia' }, 'en');
/**
 * Without an organisation, the agent belongs to its owner alone.
 */
const home = agent({ org_id: null, owner_id: 'u_mira' }, 'de');

export const agents: AgentRow[] = [
  workshop('nora', 'Nora', 'Beantwortet Kundenpost', { avatar_color: '#c0567a' }),
  workshop('bruno', 'Bruno', 'Kümmert sich um Rechnungen und Mahnungen', { avatar_color: '#b3692b' }),
  workshop('mats', 'Mats', 'Behält Lager und Versand im Blick', { avatar_color: '#3b7dd8' }),
  workshop('ida', 'Ida', 'Pflegt Shop und Texte', { avatar_color: '#8a5bd1', desktop_access: true }),
  workshop('otto', 'Otto', 'Schreibt und prüft Code', {
    avatar_color: '#2f8f6b',
    runtime: 'claude_code',
    environment_access: true,
    os_access: 'view',
  }),
  workshop('runa', 'Runa', 'Sucht Messen, Märkte und Neuigkeiten', {
    avatar_color: '#d09a1c',
    is_active: false,
    status: { state: 'sleeping', current_activity: null },
  }),
  club('skip', 'Skip', 'Plans training around wind and tide', { avatar_color: '#3b7dd8' }),
  club('penny', 'Penny', 'Looks after fees and the kitty', { avatar_color: '#b3692b' }),
  club('finn', 'Finn', 'Organises regattas and lifts', { avatar_color: '#2f8f6b' }),
  home('juno', 'Juno', 'Behält Termine und Einkäufe im Kopf', { avatar_color: '#c0567a' }),
];
