/*
 * Splits the text into plain strings and mentions, and gives a mention a colour if its handle
 * belongs to a known agent or person. FieldMirror places the result behind the text field.
 */
import type { RefObject } from 'react';
import { agentColor } from '@/ui/agent-color';
import type { AgentsIndex, HumansIndex } from '@/ui/people';
import { FieldMirror } from './field-mirror';
import { splitMentions, type TextPart } from './mentions';

interface MentionMirrorProps {
  fieldRef: RefObject<HTMLTextAreaElement | null>;
  text: string;
  agents: AgentsIndex['bySlug'];
  humans: HumansIndex['byHandle'];
}

/** Renders the text behind the field with coloured mentions, since the field itself can't colour words. */
export function MentionMirror({ fieldRef, text, agents, humans }: MentionMirrorProps) {
  const renderPart = (part: TextPart, i: number) => {
    if (typeof part === 'string') return part;
    const agent = agents.get(part.handle);
    // An agent wins if a person has the same handle.
    const kind = agent ? 'agent' : humans.has(part.handle) ? 'human' : undefined;
    // An unknown handle stays plain text, so a half-typed name has no colour until it matches.
    if (!kind) return part.text;
    // An agent's colour is passed as a custom property. People get none and are told apart by
    // data-kind.
    const style = agent ? { '--mention': agentColor(agent, agent.id) } : undefined;
    return (
      <span key={i} className="composer-mention" data-kind={kind} style={style as React.CSSProperties}>
        {part.text}
      </span>
    );
  };
  return (
    <FieldMirror fieldRef={fieldRef} text={text}>
      {splitMentions(text).map(renderPart)}
    </FieldMirror>
  );
}
