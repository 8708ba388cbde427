/** The kinds of personal details, each with the code that its placeholders begin with. */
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

/** Accepts both the type and its code, because the service sends either. */
export function entityType(value: string): EntityType {
  const name = value.trim();
  if (Object.hasOwn(ENTITY_CODES, name)) return name as EntityType;
  return ENTITY_TYPES.find((type) => ENTITY_CODES[type] === name.toUpperCase()) ?? 'custom';
}

export const entityCode = (value: string): string => ENTITY_CODES[entityType(value)];
