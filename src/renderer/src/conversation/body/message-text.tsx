/*
 * Renders a message's text, or another text passed in its place, as Markdown. Mentions arrive as
 * ids and are turned into a map of people by handle, while agents are passed by slug. The text is
 * cut at a limit, and a control for showing more follows it.
 */
import { useTextLimit } from 'bolm-ui/chat/text-limit';
import { useMemo } from 'react';
import type { Agent } from '@/lib/records/agents';
import type { Message } from '@/lib/records/messages';
import type { Human } from '@/lib/records/people';
import { clampMarkdown } from '@/rich-text/clamp';
import { Markdown } from '@/rich-text/markdown';
import type { PseudoOptions } from '@/rich-text/markdown-context';
import { openAgentColumn } from '@/store/panels';
import { useStore } from '@/store/state';
import { useKnownAgents } from '@/ui/known-agents';
import { useHumansIndex } from '@/ui/people';

const openMentioned = (agent: Agent) => openAgentColumn(agent.id);

interface MessageTextProps {
  message: Message;
  text?: string;
  /** The details that were hidden from the AI. */
  marks?: PseudoOptions;
}

/** Renders a message's text as Markdown, with the people and agents that it mentions. */
export function MessageText({ message, text = message.content, marks }: MessageTextProps) {
  const { bySlug } = useKnownAgents();
  const { byId, myHandle } = useHumansIndex();
  const user = useStore((state) => state.profile?.user);
  const { mentions } = message;
  // Handles are stored in lower case, so “Dev-Lead” is found under “dev-lead”. Unknown ids and
  // people without a handle are skipped. The memo keeps the map the same object between renders.
  const humans = useMemo(() => {
    const mentioned = (mentions ?? []).flatMap((id): [string, Human][] => {
      const human = byId.get(id);
      return human?.handle ? [[human.handle.toLowerCase(), human]] : [];
    });
    return mentioned.length > 0 ? new Map(mentioned) : undefined;
  }, [mentions, byId]);
  const firstName = user?.firstName?.trim().toLowerCase();
  // The first name stands in for a handle only if the person has none and the message mentions
  // their id. Otherwise an ordinary use of the name would count as a mention.
  const byName = firstName && !myHandle && mentions?.includes(user!.id);
  const meNames = useMemo(() => (byName ? [firstName] : undefined), [byName, firstName]);
  const [limit, more] = useTextLimit(text);
  return (
    <>
      <Markdown
        text={clampMarkdown(text, limit).text}
        agentsBySlug={bySlug}
        humansByHandle={humans}
        meNames={meNames}
        myHandle={myHandle}
        pseudo={marks}
        onMention={openMentioned}
      />
      {more}
    </>
  );
}
