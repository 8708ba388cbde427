/*
 * Describes the agent templates of the service's catalog and turns its unchecked JSON into typed
 * values. Small checks are combined into larger ones by `listOf`, `inBoth` and `record`; the
 * result, `checkTemplate`, backs the type guard for a single template, which is also the filter
 * for a whole catalog. Install links are held to the same slug rule as the templates themselves.
 */
import { type AgentLook, isCritterKind, isHexColor } from 'bolm-ui/critter/look';
import { isRecord, isText } from 'bolm-ui/fields';
import type { AgentRuntime } from '@/lib/records/agents';
import { currentLang } from '@/lib/texts/translate';

interface InBothLanguages<T> {
  de: T;
  en: T;
}
type Words = InBothLanguages<string>;

/** A template for an agent from the service's catalog. */
export interface AgentTemplate {
  slug: string;
  name: string;
  category: string;
  icon: string;
  look: AgentLook & { color: string };
  runtime: AgentRuntime;
  /** The agent needs only one module of each required group. */
  modules: { required: string[][]; optional: string[] };
  tagline: Words;
  description: Words;
  job: Words;
  when_to_use: Words;
  instructions: Words;
  /**
   * Only the list itself is checked, not its entries, so whoever reads them has to check each one.
   */
  does: InBothLanguages<unknown[]>;
  examples: InBothLanguages<unknown[]>;
  suggested_schedules: InBothLanguages<unknown[]>;
  /**
   * Not covered by `checkTemplate`, so the value may be anything at runtime. Read it through
   * `templateModuleNames`.
   */
  module_names?: string[];
}

export interface TemplateCategory {
  id: string;
  label: Words;
}

export interface AgentTemplateCatalog {
  version?: string;
  categories: TemplateCategory[];
  templates: AgentTemplate[];
}

/**
 * 1 to 64 characters: lower-case letters, digits and hyphens, but no hyphen at the start.
 */
const TEMPLATE_SLUG_RULE = /^[a-z\d][a-z\d-]{0,63}$/;

type Check = (value: unknown) => boolean;

const isFilled: Check = (value) => isText(value) && value.trim() !== '';
const listOf =
  (check: Check): Check =>
  (value) =>
    Array.isArray(value) && value.every(check);
const inBoth =
  (check: Check): Check =>
  (value) =>
    isRecord(value) && check(value.de) && check(value.en);
/**
 * Fields without a check are ignored, so a template with additional fields stays valid and keeps
 * them.
 */
const record =
  (fields: Record<string, Check>): Check =>
  (value) =>
    isRecord(value) && Object.entries(fields).every(([name, check]) => check(value[name]));

/**
 * An empty group could never be met by choosing a module. `required: []` is valid, `required:
 * [[]]` isn't.
 */
const isGroup: Check = (value) => listOf(isFilled)(value) && (value as unknown[]).length > 0;
const words = inBoth(isFilled);
const lists = inBoth(Array.isArray);

const checkTemplate = record({
  slug: (value) => isText(value) && TEMPLATE_SLUG_RULE.test(value),
  name: isFilled,
  category: isFilled,
  icon: isFilled,
  look: record({ kind: isCritterKind, seed: isFilled, color: isHexColor }),
  runtime: (value) => value === 'zavi' || value === 'claude_code' || value === 'codex',
  modules: record({ required: listOf(isGroup), optional: listOf(isFilled) }),
  tagline: words,
  description: words,
  job: words,
  when_to_use: words,
  instructions: words,
  does: lists,
  examples: lists,
  suggested_schedules: lists,
});

export const isValidAgentTemplate = (value: unknown): value is AgentTemplate => checkTemplate(value);

const isCategory = (value: unknown): value is TemplateCategory =>
  record({ id: isFilled, label: words })(value);

const entries = <T>(value: unknown, fits: (entry: unknown) => entry is T): T[] =>
  Array.isArray(value) ? value.filter(fits) : [];

/** Reads the service's catalog and leaves out invalid entries. */
export function normalizeTemplateCatalog(answer: unknown): AgentTemplateCatalog {
  // An answer that isn't a record gives an empty catalog rather than an error.
  const { version, categories, templates } = isRecord(answer) ? answer : {};
  return {
    ...(isText(version) && { version }),
    categories: entries(categories, isCategory),
    templates: entries(templates, isValidAgentTemplate),
  };
}

export const templateModuleNames = ({ module_names: names }: AgentTemplate): string[] =>
  Array.isArray(names) ? names.filter(isText) : [];

export const templateLanguage = (): 'de' | 'en' => (currentLang() === 'de' ? 'de' : 'en');

/** Returns the slug from a link with which the service's web pages offer a template; null for any other link. */
export function parseAgentInstallLink(link: string): string | null {
  // If the link doesn't match, `search` is undefined, the slug becomes empty and the rule turns it
  // into null. `?t=Daily-Digest` gives `daily-digest`, as the slug is lower-cased before the
  // check.
  const [, search] = /^zavi-bolm:\/\/agents\/install\/?(?:\?(.*))?$/i.exec(link.trim()) ?? [];
  const slug = new URLSearchParams(search).get('t')?.trim().toLowerCase() ?? '';
  return TEMPLATE_SLUG_RULE.test(slug) ? slug : null;
}
