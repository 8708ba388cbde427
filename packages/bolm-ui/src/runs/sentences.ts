import type { CritterState } from '../critter/poses';
import type { KitLanguage } from '../language';
import { startsWithSmallName } from '../names';
import { isOpenTrace, type RunPhase, type RunTrace, type RunTraces, type ToolItem } from './trace';

type Words = readonly [de: string, en: string];
const say = (words: Words, language: KitLanguage) => words[language === 'de' ? 0 : 1];

/** Verbs for tools, chosen by their names. The first match counts. */
const TOOL_VERBS: readonly [RegExp, Words][] = [
  [/search|find|query|lookup/, ['sucht', 'searches']],
  [/browser|navigate|fetch|web/, ['sieht nach', 'looks up']],
  [/read|get|list|open|screenshot|view/, ['liest', 'reads']],
  [/write|create|update|edit|save|draft/, ['schreibt', 'writes']],
  [/send|post|reply/, ['verschickt', 'sends']],
  [/shell|run|exec|command|code/, ['führt aus', 'runs']],
];

const PHASES: Record<RunPhase, Words> = {
  starting: ['fängt an', 'gets started'],
  thinking: ['denkt nach', 'thinks'],
  working: ['arbeitet', 'works'],
  waiting: ['wartet', 'waits'],
  answering: ['schreibt die Antwort', 'writes the answer'],
  ended: ['ist fertig', 'is done'],
};
const STOPPED: Words = ['wurde angehalten', 'was stopped'];
const FAILED: Words = ['ist auf einen Fehler gestoßen', 'ran into an error'];

const openTool = (trace: Pick<RunTrace, 'items'>): ToolItem | undefined =>
  trace.items.findLast((item): item is ToolItem => item.type === 'tool' && item.endedAt === undefined);

/** Returns the title that the agent gave its current step, or null between steps. */
export function currentStep(trace: RunTrace): { text: string; module: string | null } | null {
  const tool = isOpenTrace(trace) ? openTool(trace) : undefined;
  return tool?.title ? { text: tool.title, module: tool.module } : null;
}

interface SentenceOptions {
  language: KitLanguage;
  /** `verb`: only the verb. `children`: also the runs that work for this one. */
  form?: 'verb' | 'children';
  traces?: RunTraces;
  nameOf?: (agentId: string) => string;
}

/** Describes what a run does. The agent's name is shown before it. */
export function runSentence(trace: RunTrace, options: SentenceOptions): string {
  const { language, form, traces, nameOf } = options;
  if (trace.stopped) return say(STOPPED, language);
  if (!trace.ok) return say(FAILED, language);
  const tool = trace.phase === 'working' ? openTool(trace) : undefined;
  // Leaves out the module's name, which may look like another verb: "postgres" contains "post".
  const own = tool?.tool.toLowerCase().split(/\.|__/).at(-1) ?? '';
  const verbs = TOOL_VERBS.find(([name]) => name.test(own))?.[1];
  const verb = say(verbs ?? PHASES[trace.phase], language);
  if (form === 'verb') return verb;
  const sentence = tool?.title ? `${verb} · ${tool.title}` : verb;
  if (form !== 'children' || !traces || !nameOf) return sentence;
  const children = [...traces.values()].filter(
    (child) => child.parentRunId === trace.runId && isOpenTrace(child),
  );
  return [
    sentence,
    ...children.map((child) => `${nameOf(child.agentId)} ${runSentence(child, { language })}`),
  ].join(' · ');
}

/** Returns whether the run itself works, instead of waiting for another run or writing its answer. */
export const isBusyItself = (trace: RunTrace): boolean =>
  isOpenTrace(trace) && trace.phase !== 'waiting' && trace.phase !== 'answering';

export const moodOfPhase = (phase: RunPhase | string): CritterState => {
  if (phase === 'waiting' || phase === 'working') return phase;
  if (phase === 'answering') return 'talking';
  return phase === 'ended' ? 'idle' : 'thinking';
};

/** The service describes activities in German. These are the English verbs. */
const ACTIVITIES: readonly [RegExp, string][] = [
  [/^arbeitet weiter/i, 'keeps working'],
  [/^denkt nach/i, 'thinks'],
  [/^arbeitet/i, 'works'],
  [/^wartet/i, 'waits'],
  [/^schreibt/i, 'writes'],
  [/^liest/i, 'reads'],
  [/^sucht/i, 'searches'],
];

export function activityText(text: string, language: KitLanguage): string {
  const known = language === 'en' && ACTIVITIES.find(([start]) => start.test(text));
  return known ? text.replace(known[0], known[1]) : text;
}

/** Returns the composer's placeholder while an agent works. */
export const composerHint = (name: string, runtime: string, language: KitLanguage): string =>
  language === 'de'
    ? `${name} arbeitet mit ${runtime}. Schreib ruhig weiter …`
    : `${name} is working with ${runtime}. Feel free to add something …`;

/** Returns whether the agent uses a screen in the cloud, which the person can watch. */
export const usesCloudScreen = (trace: RunTrace): boolean =>
  trace.items.some((item) => item.type === 'tool' && /^(?:screen|computer|browser)[_.]/.test(item.tool));

/** Capitalises the first letter, except in names that are written in lower case, such as "n8n". */
export const sentenceCase = (text: string, language: KitLanguage): string =>
  startsWithSmallName(text) ? text : text.charAt(0).toLocaleUpperCase(language) + text.slice(1);
