/*
 * Provides the frame that callouts, questions and cards share: a header with mascot, name,
 * optional time and close button, and the content below. The header doubles as the drag handle.
 * The position isn't set here, because `Arrangement` writes it straight to the section's style.
 */
import type { StageAgent } from '@shared/ipc/kinds/stage';
import { Critter } from 'bolm-ui/critter/critter';
import { agentLookOf, BRAND_LOOK } from 'bolm-ui/critter/look';
import { Icon } from 'bolm-ui/icon';
import { Fragment, type ReactNode } from 'react';
import type { Tone } from './elements';
import { type Drag, useDrag } from './use-drag';

/** A mascot without motion, because constant movement on top of the person's work would distract. */
export function Mascot({ agent, size }: { agent: StageAgent; size: number }) {
  const { id, icon, avatarColor, guide } = agent;
  // A guide gets the brand's look, whatever its own icon and color are.
  const look = guide ? BRAND_LOOK : agentLookOf({ id, icon, avatar_color: avatarColor });
  return <Critter {...look} state="working" size={size} motion="reduce" />;
}

interface BubbleProps {
  kind: 'callout' | 'ask' | 'card';
  agent: StageAgent;
  /** The agent's name by default. */
  heading?: string;
  tone?: Tone;
  time?: string;
  /**
   * Without it, the bubble has no close button, as with callouts.
   */
  close?: { label: string; press: () => void };
  drag: Drag;
  children: ReactNode;
}

export function Bubble({
  kind,
  agent,
  heading = agent.name,
  tone,
  time,
  close,
  drag,
  children,
}: BubbleProps) {
  // The section must stay a direct child of its wrapper and keep its class, or `bubbleOf` won't
  // find it to place it. `data-screen-hit` makes the header clickable, since clicks elsewhere go
  // through the stage.
  return (
    <section className="os-bubble" data-kind={kind} data-tone={tone} aria-label={heading}>
      <header className="os-head" data-screen-hit {...useDrag(drag)}>
        <Mascot agent={agent} size={18} />
        <span className="os-name">{heading}</span>
        {time && <span className="os-time">{time}</span>}
        {close && (
          <button
            type="button"
            className="os-close"
            aria-label={close.label}
            title={close.label}
            onClick={close.press}
          >
            <Icon name="x" size={14} />
          </button>
        )}
      </header>
      {children}
    </section>
  );
}

/** Renders text between double asterisks in bold. No other markup is supported. */
export const TextWithBold = ({ text }: { text: string }) =>
  text
    .split(/\*\*(.+?)\*\*/s)
    .map((part, at) => (at % 2 ? <strong key={at}>{part}</strong> : <Fragment key={at}>{part}</Fragment>));
