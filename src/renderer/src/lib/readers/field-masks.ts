/*
 * Checks which fields of each module are masked, and how. An unusable field is left out of its
 * module, and unusable masks count as none, so the module itself stays.
 */
import type { FieldMaskModule, FieldMaskOverview, FieldMaskSet, MaskField } from '@/lib/records/field-masks';
import { anything, flag, id, list, oneOf, or, orNull, record, text } from './reader';

/**
 * Accepts any record and returns it as it is. Its values aren't checked to be texts.
 */
const readTexts = (value: unknown) => record<Record<string, string>>({}, {})(value);
/**
 * Modules without usable masks share this one object, so it must not be changed in place.
 */
const NOTHING: FieldMaskSet = { redact: [], pseudonymize: [] };

const readMasks = record<FieldMaskSet>({ redact: list(id), pseudonymize: list(id) }, {});

/**
 * An unknown recommendation becomes `visible`.
 */
const readField = record<MaskField>(
  { path: id, kind: text },
  {
    label: orNull(readTexts),
    example: orNull(text),
    recommended: oneOf('visible', 'pseudonymize', 'redact'),
    discovered: flag,
    custom: flag,
  },
);

const readModule = record<FieldMaskModule>(
  {
    module_name: id,
    display_name: text,
    in_use: flag,
    fields: list(readField),
    masks: or(readMasks, NOTHING),
  },
  {
    translations: record<NonNullable<FieldMaskModule['translations']>>({}, {}),
    icon: orNull(text),
    source: text,
    event: orNull(record<NonNullable<FieldMaskModule['event']>>({}, { label: readTexts })),
    sample: anything,
  },
);

export const readFieldMaskOverview = record<FieldMaskOverview>(
  { can_edit: flag, placeholder: text, modules: list(readModule) },
  {},
);
