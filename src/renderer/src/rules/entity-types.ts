/** The kinds of personal details, with the letters that begin their placeholders. */
export const ENTITY_CODES = {
  PER: 'PER',
  ORG: 'ORG',
  LOC: 'LOC',
  EMAIL: 'EML',
  PHONE: 'TEL',
  IBAN: 'IBN',
  ID: 'IDN',
  DATE_BIRTH: 'DOB',
  HEALTH: 'MED',
  PRD: 'PRD',
  custom: 'CST',
} as const;

export type EntityType = keyof typeof ENTITY_CODES;
export const ENTITY_TYPES = Object.keys(ENTITY_CODES) as EntityType[];

/** The service names a kind by its type or by its code. */
export function entityType(value: string): EntityType {
  const name = value.trim();
  if (Object.hasOwn(ENTITY_CODES, name)) return name as EntityType;
  return ENTITY_TYPES.find((type) => ENTITY_CODES[type] === name.toUpperCase()) ?? 'custom';
}

export const entityCode = (value: string): string => ENTITY_CODES[entityType(value)];
