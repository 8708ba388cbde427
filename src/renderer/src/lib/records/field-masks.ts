/**
 * Describes which fields of each module are masked and how. An overview holds the modules, and
 * each module pairs its list of fields with a set of masks. The set has lists for `redact` and
 * `pseudonymize` only, so `visible` has none.
 */
export interface FieldMaskSet {
  redact: string[];
  pseudonymize: string[];
}

export type FieldMaskMode = 'visible' | 'pseudonymize' | 'redact';

export interface MaskField {
  path: string;
  label?: Record<string, string> | null;
  kind: string;
  example?: string | null;
  recommended?: FieldMaskMode;
  discovered?: boolean;
  custom?: boolean;
}

export interface FieldMaskModule {
  module_name: string;
  display_name: string;
  translations?: Record<string, { display_name?: string }>;
  icon?: string | null;
  in_use: boolean;
  source?: string;
  event?: { label?: Record<string, string> } | null;
  fields: MaskField[];
  masks: FieldMaskSet;
  sample?: unknown;
}

export interface FieldMaskOverview {
  can_edit: boolean;
  placeholder: string;
  modules: FieldMaskModule[];
}
