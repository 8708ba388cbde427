import type { Item, ItemField } from './client';
import { Refusal } from './failures';
import { plain } from './vaults';

export const FIELDS = ['username', 'password', 'totp'] as const;
export type FieldKind = (typeof FIELDS)[number];

const USERNAME_TITLE = /user|login|e-?mail|benutzer|anmelde|konto|account/i;
const PASSWORD_TITLE = /pass|kennwort|pin/i;

type Rule = (field: ItemField, item: Item) => boolean;

const isFilled = ({ value }: ItemField) => typeof value === 'string' && value !== '';
const isConcealed = (field: ItemField) => field.fieldType === 'Concealed' && isFilled(field);

/** The rules that find each kind of field in an item. The first rule that matches a field decides. */
const RULES: Record<FieldKind, Rule[]> = {
  totp: [(field) => field.fieldType === 'Totp' && (isFilled(field) || field.details?.type === 'Otp')],
  username: [
    (field) => field.id === 'username' && isFilled(field),
    (field) =>
      /^(Text|Email)$/.test(field.fieldType) && isFilled(field) && USERNAME_TITLE.test(field.title ?? ''),
  ],
  password: [
    (field) => field.id === 'password' && isFilled(field),
    (field) => field.id === 'credential' && isConcealed(field),
    (field) => isConcealed(field) && PASSWORD_TITLE.test(field.title ?? ''),
    (field, item) => item.category === 'Password' && isConcealed(field),
  ],
};

export function pickField(item: Item, kind: FieldKind): ItemField | undefined {
  for (const rule of RULES[kind]) {
    const found = item.fields.find((field) => rule(field, item));
    if (found) return found;
  }
  return undefined;
}

/** Returns the value of a field. For a one-time password, this is the current code, never the secret behind it. */
function readField(field: ItemField | undefined): string {
  if (field?.fieldType !== 'Totp') return field?.value ?? '';
  const { type, content } = field.details ?? {};
  return type === 'Otp' && content && 'code' in content ? String(content.code ?? '') : '';
}

export const pickValue = (item: Item, kind: FieldKind): string => readField(pickField(item, kind));

/** Returns the value of the field with this id or title. Ids take precedence. */
export function pickNamed(item: Item, name: unknown, section: unknown): string {
  const wanted = plain(name);
  const within = plain(section);
  const fits = (part: { id: string; title: string }, text: string) =>
    part.id.toLowerCase() === text || part.title?.toLowerCase() === text;
  const sections = item.sections.filter((each) => fits(each, within)).map(({ id }) => id);
  const fields = item.fields.filter(({ sectionId }) => !within || sections.includes(sectionId ?? ''));
  const byId = fields.filter(({ id }) => id.toLowerCase() === wanted);
  const found = byId.length > 0 ? byId : fields.filter(({ title }) => title?.toLowerCase() === wanted);
  if (found.length > 1) throw new Refusal('ambiguous');
  return readField(found[0]);
}
