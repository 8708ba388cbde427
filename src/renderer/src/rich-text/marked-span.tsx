/*
 * Replaces marked spans in a rendered text with mentions, channel buttons and pseudonym chips.
 * `MarkedSpan` chooses the component by the data attribute, whose value is a key to look up in
 * `MarkdownContext` or, for channels, in the store. If the lookup finds nothing, the component
 * returns its children, so the text stays readable without a dead control.
 */
import { PseudonymChip, pseudonymChipLabels } from 'bolm-ui/privacy/pseudonym-chip';
import { type CSSProperties, type ReactNode, use } from 'react';
import { currentLang, translate } from '@/lib/texts/translate';
import { openChannel } from '@/store/conversations/channels';
import { useStore } from '@/store/state';
import { agentColor } from '@/ui/agent-color';
import { entityTypeLabel } from './entity-type-label';
import { MarkdownContext } from './markdown-context';
import type { Mark } from './nodes';
import './texts';

type Marks = Partial<Record<Mark, string>>;

/**
 * The button shows the agent's own slug rather than the children, so its spelling can differ from
 * what was written.
 */
function AgentMention({ slug, children }: { slug: string; children: ReactNode }) {
  const { agentsBySlug, onMention } = use(MarkdownContext);
  const agent = agentsBySlug.get(slug);
  if (!agent) return children;
  return (
    <button
      type="button"
      className="bw-mention rt-mention"
      style={{ '--mention': agentColor(agent, agent.id) } as CSSProperties}
      onClick={() => onMention?.(agent)}
    >
      @{agent.slug}
    </button>
  );
}

function HumanMention({ handle, children }: { handle: string; children: ReactNode }) {
  const { humansByHandle, myHandle } = use(MarkdownContext);
  const human = humansByHandle?.get(handle);
  // Covers both an unknown handle and a person whose record has none.
  if (!human?.handle) return children;
  // `handle` is also the key into a map by lower-case handle, so `myHandle` matches only in lower
  // case.
  const me = handle === myHandle;
  return (
    <span
      className="bw-mention rt-human"
      data-me={me ? '' : undefined}
      title={me ? `${human.name} (${translate('mention.you')})` : human.name}
    >
      @{human.handle}
    </span>
  );
}

function ChannelMention({ id, children }: { id: string; children: ReactNode }) {
  const known = useStore((state) => state.channels.some((channel) => channel.id === id));
  if (!known) return children;
  return (
    <button type="button" className="rt-channel" onClick={() => openChannel(id)}>
      {children}
    </button>
  );
}

function Pseudonym({ position, children }: { position: string; children: ReactNode }) {
  const { pseudo, modes, setMode } = use(MarkdownContext);
  // The attribute holds an index as text: "2" picks the third term. The terms must therefore keep
  // the order they had when the text was marked.
  const term = pseudo?.terms[Number(position)];
  if (!term) return children;
  const { onReject } = pseudo;
  // A changed `replay` changes the key, so React mounts the chip anew. The chosen mode survives,
  // because it is kept in the context and not in the chip.
  return (
    <PseudonymChip
      key={pseudo.replay}
      original={term.original}
      placeholder={term.placeholder}
      type={term.type}
      typeLabel={entityTypeLabel(term.type)}
      mode={modes[term.original] ?? 'real'}
      animate={pseudo.animate}
      labels={pseudonymChipLabels[currentLang()]}
      onMode={(mode) => setMode(term.original, mode)}
      onReject={onReject ? () => onReject(term) : undefined}
    />
  );
}

export function MarkedSpan({ children, ...rest }: Marks & { children?: ReactNode; className?: string }) {
  // Marks are compared with `undefined`, so an empty value still counts as a mark. The first match
  // wins, and the other attributes are dropped.
  const mention = rest['data-mention'];
  if (mention !== undefined) return <AgentMention slug={mention}>{children}</AgentMention>;
  const pseudo = rest['data-pseudo'];
  if (pseudo !== undefined) return <Pseudonym position={pseudo}>{children}</Pseudonym>;
  const human = rest['data-human'];
  if (human !== undefined) return <HumanMention handle={human}>{children}</HumanMention>;
  // Needs no lookup: the attribute's presence is enough, and the text stays as written.
  if (rest['data-me'] !== undefined) {
    return (
      <span className="bw-mention rt-human" data-me="">
        {children}
      </span>
    );
  }
  const channel = rest['data-channel'];
  if (channel !== undefined) return <ChannelMention id={channel}>{children}</ChannelMention>;
  // Spans without a mark keep their attributes, such as `className`.
  return <span {...rest}>{children}</span>;
}
