import type {
  PrivacyCategory,
  PrivacyModuleEntry,
  PrivacyPatch,
  PrivacySettings,
} from '@/lib/api/privacy-settings';
import { modulePrivacyRecommended } from '../advice';
import { privacySettingsDiff } from '../changes';
import { parseTermList } from './term-list';

export interface PrivacySetupAnswers {
  people: boolean;
  sensitive: boolean;
  images: boolean;
  /** Names and words that are always replaced. */
  terms: readonly string[];
}

/** The kinds of details that the wizard's questions promise to replace. */
const CONTACT_CATEGORIES: readonly PrivacyCategory[] = ['PER', 'EML', 'TEL', 'LOC'];
const SENSITIVE_CATEGORIES: readonly PrivacyCategory[] = ['MED', 'IBN', 'IDN', 'DOB'];

export interface PrivacySetupPlan {
  enabled: boolean;
  /** Null if the service can't detect details automatically. */
  autoDetect: boolean | null;
  images: boolean | null;
  /** The kinds of details that are additionally switched on. */
  categoriesOn: PrivacyCategory[];
  modules: { name: string; display_name: string; on: boolean }[];
  /** The terms that don't exist yet. */
  terms: string[];
  /** All settings that the answers decide, including those that need no change. */
  decided: PrivacyPatch;
  /** The changes to send, in this order. */
  patches: PrivacyPatch[];
}

const autoDetectPossible = ({ availability: { auto_detect } }: PrivacySettings): boolean =>
  auto_detect.available || ['needs_enabled', 'consent_required'].includes(auto_detect.reason ?? '');

const moduleOnAfterSetup = (module: PrivacyModuleEntry, { sensitive }: PrivacySetupAnswers): boolean =>
  modulePrivacyRecommended(module) ||
  (sensitive && Boolean(module.privacy?.data.some((kind) => kind === 'health' || kind === 'finance')));

/** Plans how the answers change an organisation's saved settings and terms. */
export function computePrivacySetup(
  settings: PrivacySettings,
  answers: PrivacySetupAnswers,
  knownTerms: readonly string[],
): PrivacySetupPlan {
  const terms = parseTermList(answers.terms.join('\n'), knownTerms);
  const detects = answers.people || answers.sensitive;
  const enabled = detects || terms.length > 0;
  const autoDetect = autoDetectPossible(settings) ? detects : null;
  const images = autoDetect && answers.images;
  const promised = [
    ...(answers.people ? CONTACT_CATEGORIES : []),
    ...(answers.sensitive ? SENSITIVE_CATEGORIES : []),
  ];
  const modules = settings.modules.map((module) => ({
    name: module.name,
    display_name: module.display_name,
    on: enabled ? moduleOnAfterSetup(module, answers) : module.enabled,
  }));

  const main: PrivacyPatch = { enabled };
  if (enabled) main.modules = Object.fromEntries(modules.map(({ name, on }) => [name, on]));
  const detection: PrivacyPatch = {};
  if (autoDetect !== null) detection.auto_detect = autoDetect;
  if (autoDetect) {
    detection.images = answers.images;
    detection.categories = Object.fromEntries(promised.map((code) => [code, true]));
  }

  const first = privacySettingsDiff(settings, main);
  const second = privacySettingsDiff(settings, detection);
  // Images and categories only matter together with detection.
  if (second.images !== undefined || second.categories) second.auto_detect = true;
  const patches = [first, second].filter((patch) => Object.keys(patch).length > 0);
  // Saves at least one setting. Otherwise an organisation that wants everything off would always be asked to set this
  // up.
  if (patches.length === 0 && settings.configured === false) patches.push({ enabled });
  return {
    enabled,
    autoDetect,
    images,
    categoriesOn: autoDetect ? promised.filter((code) => !settings.categories[code]) : [],
    modules,
    terms,
    decided: { ...main, ...detection },
    patches,
  };
}
