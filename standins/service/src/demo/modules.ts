import type { Lang } from '../world/types';
import type { World } from '../world/world';

interface Entry {
  id: string;
  name: Record<Lang, string>;
  description: Record<Lang, string>;
  icon: string;
  color: string;
  category: string;
  connected: boolean;
}

const MODULES: Entry[] = [
  {
    id: 'calendar',
    name: { de: 'Kalender', en: 'Calendar' },
    description: { de: 'Termine lesen und eintragen', en: 'Read and add events' },
    icon: 'calendar',
    color: '#3b7dd8',
    category: 'productivity',
    connected: true,
  },
  {
    id: 'shop',
    name: { de: 'Ladentheke', en: 'Shop counter' },
    description: { de: 'Bestellungen und Bestand', en: 'Orders and stock' },
    icon: 'shopping-bag',
    color: '#2f8f6b',
    category: 'commerce',
    connected: true,
  },
  {
    id: 'ledger',
    name: { de: 'Kassenbuch', en: 'Ledger' },
    description: { de: 'Rechnungen und Zahlungen', en: 'Invoices and payments' },
    icon: 'receipt',
    color: '#b3692b',
    category: 'finance',
    connected: false,
  },
];

export const moduleRegistry = () =>
  MODULES.map(({ id, name, icon, color, category }) => ({
    id,
    name: name.en,
    icon,
    color,
    category,
  }));

export const modules = (lang: Lang) =>
  MODULES.map((entry) => ({
    module_name: entry.id,
    display_name: entry.name[lang],
    description: entry.description[lang],
    category: entry.category,
    icon: entry.icon,
    auth: 'oauth',
    manual: false,
    status: entry.connected ? 'connected' : 'not_connected',
    connected: entry.connected,
    source: 'user',
    org_active: true,
    retired: null,
    pre_install_url: null,
    local: null,
    fields: [],
    check: null,
    agents: [],
    updated_at: '2026-01-12T09:00:00.000Z',
    privacy_notice: null,
    reconnect: null,
  }));

export function mcpServers(world: World, userId: string, org: string | null) {
  const agents = world.agentsOf(userId, org).filter((agent) => agent.kind !== 'guide');
  if (!agents.length) return [];
  const users = agents.slice(0, 2).map(({ id, name }) => ({ id, name }));
  return [
    {
      id: 'mcp_weather',
      name: 'Wetterwarte',
      url: 'https://weather.example.com/mcp',
      description: 'Wind, Regen und Temperatur / wind, rain and temperature',
      icon: 'cloud-sun',
      module_name: 'mcp:weather',
      location: 'remote',
      state: 'ok',
      last_error: null,
      last_checked_at: '2026-01-12T09:00:00.000Z',
      auth_type: 'none',
      approval: 'never',
      tools: [{ name: 'forecast', title: 'Forecast', annotations: { readOnlyHint: true } }],
      tools_count: 1,
      agents: users,
      agents_count: users.length,
      agents_available: agents.length,
    },
  ];
}
