import { hashText } from '../hash-text';

export type CritterKind = 'cat' | 'devil' | 'bunny';

export interface AgentLook {
  seed: string;
  kind: CritterKind;
  /** `#rrggbb`, or null for the colour derived from the seed. */
  color: string | null;
}

const CRITTER_KINDS: readonly CritterKind[] = ['cat', 'devil', 'bunny'];

export const critterColors = [
  '#e2a04a',
  '#d0794b',
  '#c8687f',
  '#b0729f',
  '#6f8fc4',
  '#5b9bb0',
  '#4fa39a',
  '#97ad55',
  '#8a8170',
  '#3f3a33',
] as const;

/** The look of the guide agent and of the app itself. */
export const BRAND_LOOK: AgentLook = { seed: 'zavi-bolm-iphone', kind: 'cat', color: '#c8f25f' };

export const critterSeedOf = (name: string): string =>
  name.trim().toLowerCase().replace(/\s+/g, ' ') || 'zavi';

export const hasDevilEars = (seed: string): boolean => hashText(`${seed}#ears`) % 5 === 0;

export function critterKindOf(seed: string): CritterKind {
  if (hasDevilEars(seed)) return 'devil';
  return hashText(`${seed}#kind`) % 3 === 0 ? 'bunny' : 'cat';
}

export const critterColorOf = (seed: string): string =>
  critterColors[hashText(`${seed}#color`) % critterColors.length] ?? critterColors[0];

const randomSeed = (): string =>
  `wz-${Array.from(crypto.getRandomValues(new Uint8Array(7)), (byte) => (byte % 36).toString(36)).join('')}`;

/** Returns random seeds, from which people choose a look. */
export const wizardIds = (count: number): string[] => Array.from({ length: count }, randomSeed);

export const colorOfLook = (look: AgentLook): string => look.color || critterColorOf(look.seed);

/** Returns the text that the service stores as an agent's `icon`. */
export const lookIcon = (kind: CritterKind, seed: string): string => `critter:${kind}:${seed}`;

export const isCritterKind = (value: unknown): value is CritterKind =>
  CRITTER_KINDS.includes(value as CritterKind);

export const isHexColor = (value: unknown): value is string =>
  typeof value === 'string' && /^#[\da-f]{6}$/i.test(value);

/** Reads a text written by `lookIcon`; returns null for any other. The seed may contain colons. */
function readLookIcon(icon: string | null | undefined): { kind: CritterKind; seed: string } | null {
  const match = /^critter:([a-z]+):(.+)$/s.exec(icon ?? '');
  return match && isCritterKind(match[1]) && match[2] ? { kind: match[1], seed: match[2] } : null;
}

export function agentLookOf(agent: {
  id?: string | null;
  icon?: string | null;
  avatar_color?: string | null;
}): AgentLook {
  const color = isHexColor(agent.avatar_color) ? agent.avatar_color : null;
  const stored = readLookIcon(agent.icon);
  if (stored) return { ...stored, color };
  const seed = agent.id || 'zavi';
  return { seed, kind: hasDevilEars(seed) ? 'devil' : 'cat', color };
}
