/*
 * Renders a text as Markdown and gives the elements inside it shared data through a context.
 * `useEnrichOptions` turns the known agents, people and pseudonyms into `sign` and `options`,
 * which `markdownElements` takes along with the text. The elements read their handlers and display
 * modes from `MarkdownContext`, so those needn't pass through the parsed tree.
 */
import { cx } from 'bolm-ui/cx';
import { memo, useCallback, useMemo, useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import type { Human } from '@/lib/records/people';
import { markdownElements } from './elements';
import { useEnrichOptions } from './enrich-options';
import { openUrlExternally } from './links';
import { MarkdownContext, type MarkdownView, type PseudoOptions } from './markdown-context';
import './markdown.css';

export interface MarkdownProps {
  text: string;
  className?: string;
  /** A Markdown file rather than a chat text. */
  doc?: boolean;
  /** By lower-case slug. */
  agentsBySlug: ReadonlyMap<string, Agent>;
  /** By lower-case handle. */
  humansByHandle?: ReadonlyMap<string, Human>;
  /** Names that mean the signed-in person. */
  meNames?: readonly string[];
  myHandle?: string | null;
  pseudo?: PseudoOptions;
  onLink?: (href: string) => void;
  onMention?: (agent: Agent) => void;
}

/**
 * `memo` compares props by identity, so a caller that builds a new map, array or handler on each
 * render loses its benefit.
 */
export const Markdown = memo(function Markdown(props: MarkdownProps) {
  const { text, className, doc = false, agentsBySlug, humansByHandle, meNames, myHandle, pseudo } = props;
  const { onLink = openUrlExternally, onMention } = props;
  // Keyed by the original text, so all chips for the same original in this text switch together.
  const [modes, setModes] = useState<MarkdownView['modes']>({});
  // The updater reads the latest modes, so the callback needs no dependencies and `view` isn't
  // rebuilt on its account.
  const setMode = useCallback<MarkdownView['setMode']>(
    (original, mode) => setModes((last) => ({ ...last, [original]: mode })),
    [],
  );
  const [sign, options] = useEnrichOptions({ doc, agentsBySlug, humansByHandle, meNames, pseudo });
  const view = useMemo<MarkdownView>(
    () => ({ doc, agentsBySlug, humansByHandle, myHandle, pseudo, modes, setMode, onLink, onMention }),
    [doc, agentsBySlug, humansByHandle, myHandle, pseudo, modes, setMode, onLink, onMention],
  );
  return (
    <MarkdownContext value={view}>
      <div className={cx('md', className)} data-doc={doc || undefined}>
        {markdownElements(text, sign, options)}
      </div>
    </MarkdownContext>
  );
});
