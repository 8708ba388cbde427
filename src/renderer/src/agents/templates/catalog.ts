/*
 * Loads the template catalog and prepares it for display. The loaded catalog is kept in module
 * state and shared by all callers until it expires. The other functions are pure: they narrow
 * templates by category and words, group them under their categories, choose a usable runtime and
 * describe the modules a template needs.
 */
import type { AgentRuntime } from '@/lib/records/agents';
import { getPlatformConfig } from '@/store/state';
import {
  type AgentTemplate,
  type AgentTemplateCatalog,
  type TemplateCategory,
  templateModuleNames,
} from './template';
import { fetchAgentTemplates } from './template-service';

/**
 * Ten minutes, compared with the time at which the last load finished.
 */
const TEMPLATE_CATALOG_TTL_MS = 600_000;

/**
 * Holds only successful loads; a failed one throws and leaves the earlier entry in place.
 */
let cached: { catalog: AgentTemplateCatalog; at: number } | null = null;

export async function loadAgentTemplateCatalog(force = false): Promise<AgentTemplateCatalog> {
  if (!force && cached && Date.now() - cached.at < TEMPLATE_CATALOG_TTL_MS) return cached.catalog;
  const apiBase = getPlatformConfig()?.apiBase;
  if (!apiBase) throw new Error('no api');
  const catalog = await fetchAgentTemplates(apiBase);
  cached = { catalog, at: Date.now() };
  return catalog;
}

interface TemplateFilter {
  lang: 'de' | 'en';
  category: string | null;
  query: string;
  /**
   * Supplied by the caller, so that the search matches the displayed module names and not their
   * ids.
   */
  moduleName: (id: string) => string;
}

/** Returns the templates of a category that contain every word of the query. */
export function filterAgentTemplates(
  templates: readonly AgentTemplate[],
  { lang, category, query, moduleName }: TemplateFilter,
): AgentTemplate[] {
  // Dropping empty parts makes a blank query yield no words: ' Mail  bot ' gives 'mail' and 'bot',
  // and '  ' gives none.
  const words = query.toLowerCase().split(/\s+/).filter(Boolean);
  const textOf = (template: AgentTemplate) => {
    const { name, tagline, job, when_to_use } = template;
    const modules = templateModuleNames(template).map(moduleName);
    return [name, tagline[lang], job[lang], when_to_use[lang], ...modules].join(' ').toLowerCase();
  };
  return templates.filter((template) => {
    if (category !== null && template.category !== category) return false;
    if (words.length === 0) return true;
    const text = textOf(template);
    // Words match as substrings, in any order and across fields: one may occur in the name and
    // another in a module.
    return words.every((word) => text.includes(word));
  });
}

export interface TemplateGroup {
  /** Undefined for templates without a known category. */
  category?: TemplateCategory;
  templates: AgentTemplate[];
}

export function groupTemplates(
  templates: readonly AgentTemplate[],
  categories: readonly TemplateCategory[],
): TemplateGroup[] {
  const known = new Set(categories.map(({ id }) => id));
  const groups: TemplateGroup[] = categories.map((category) => ({
    category,
    templates: templates.filter((template) => template.category === category.id),
  }));
  // Templates whose category isn't in the list go into one last group without a heading, so they
  // don't vanish from the gallery.
  groups.push({ templates: templates.filter((template) => !known.has(template.category)) });
  return groups.filter((group) => group.templates.length > 0);
}

interface ConnectedRuntimes {
  claude: boolean;
  codex: boolean;
}

/**
 * 'zavi' needs no account. With only codex connected, 'codex' is ready and 'claude_code' is not.
 */
export const isRuntimeReady = (runtime: AgentRuntime, { claude, codex }: ConnectedRuntimes): boolean =>
  runtime === 'zavi' || (runtime === 'codex' ? codex : claude);

/** Returns the template's runtime if the person has connected the account for it, otherwise the default runtime. */
export const templateRuntimeFor = ({ runtime }: AgentTemplate, connected: ConnectedRuntimes): AgentRuntime =>
  isRuntimeReady(runtime, connected) ? runtime : 'zavi';

export interface TemplateModuleRow {
  /** Alternatives, of which the agent needs only one. */
  modules: string[];
  required: boolean;
  /** Whether one of the modules is connected; null if that isn't known. */
  connected: boolean | null;
}

export function templateModuleRows(
  { modules: { required, optional } }: AgentTemplate,
  connected: ReadonlySet<string> | null,
): TemplateModuleRow[] {
  // Required modules come as groups of alternatives, optional ones singly. For required [['a',
  // 'b']], optional ['c'] and only 'b' connected, the first row is connected and the second isn't.
  // A null set stays null in each row.
  const row = (modules: string[], isRequired: boolean): TemplateModuleRow => ({
    modules,
    required: isRequired,
    connected: connected && modules.some((name) => connected.has(name)),
  });
  return [...required.map((group) => row(group, true)), ...optional.map((name) => row([name], false))];
}
