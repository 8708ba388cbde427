import { useMemo } from 'react';
import type { Channel } from '@/lib/records/messages';
import { useStore } from '@/store/state';
import type { EnrichOptions } from './enrich';
import type { PseudoOptions } from './markdown-context';

/** Channel ids by lower-case name. The map is built once per channel list and shared by all texts. */
const channelNames = new WeakMap<readonly Channel[], ReadonlyMap<string, string>>();

function namesOf(channels: readonly Channel[]): ReadonlyMap<string, string> {
  let names = channelNames.get(channels);
  if (!names) {
    names = new Map<string, string>(
      channels
        .filter(({ kind }) => kind === 'channel')
        .map(({ name, id }) => [name.toLowerCase(), id] as const),
    );
    channelNames.set(channels, names);
  }
  return names;
}

const contentIds = new Map<string, number>();
const objectIds = new WeakMap<object, number>();
let nextId = 1;

/** Returns a number that identifies the entries of a list or map. Equal entries get the same number. */
function contentId(source: object, entries: Iterable<unknown>): number {
  let id = objectIds.get(source);
  if (id === undefined) {
    const content = JSON.stringify([...entries]);
    id = contentIds.get(content) ?? nextId++;
    contentIds.set(content, id);
    objectIds.set(source, id);
  }
  return id;
}

const NONE: ReadonlyMap<string, never> = new Map<string, never>();
const NO_NAMES: ReadonlySet<string> = new Set();

interface EnrichInputs {
  doc: boolean;
  agentsBySlug: ReadonlyMap<string, unknown>;
  humansByHandle?: ReadonlyMap<string, unknown>;
  meNames?: readonly string[];
  pseudo?: PseudoOptions;
}

/** Returns the options for `markdownElements`, and a sign that is the same for all views with equal options. */
export function useEnrichOptions(inputs: EnrichInputs): [sign: string, options: () => EnrichOptions] {
  const { doc, agentsBySlug, humansByHandle = NONE, meNames, pseudo } = inputs;
  const channels = useStore((state) => state.channels);
  const me = meNames?.join(' ') ?? '';
  const terms = pseudo?.terms;
  return useMemo(() => {
    const names = namesOf(channels);
    const hidden = terms?.length ? `|${contentId(terms, terms)}` : '';
    const known = doc
      ? 'doc'
      : `${contentId(agentsBySlug, agentsBySlug.keys())}|${contentId(humansByHandle, humansByHandle.keys())}|${contentId(names, names)}|${me}`;
    const options = (): EnrichOptions => ({
      slugs: doc ? NO_NAMES : new Set(agentsBySlug.keys()),
      humans: doc ? NO_NAMES : new Set(humansByHandle.keys()),
      me: doc ? NO_NAMES : new Set(me.toLowerCase().split(' ').filter(Boolean)),
      channels: doc ? NONE : names,
      terms: terms ?? [],
      doc,
    });
    return [known + hidden, options];
  }, [doc, agentsBySlug, humansByHandle, me, channels, terms]);
}
