import type { Channel, Message } from '@/lib/records/messages';

/** Whose message it is, which decides its side and colour. `pairL` and `pairR` are agents that talk to each other. */
export type RowLook = 'mine' | 'human' | 'agent' | 'pairL' | 'pairR';

export interface MessageRowProps {
  message: Message;
  channel: Channel;
  inThread: boolean;
  /** When the list was opened, in ms. */
  openedAt: number;
  /** Whether the row belongs to the same group as the one above. */
  grouped?: boolean;
  last?: boolean;
  /** Whether the list shows the authors' names. */
  foot?: boolean;
  status?: boolean;
  look?: RowLook | null;
  /** Whether the row is in a fold. */
  small?: boolean;
  /** Whether to leave out what triggered the agent, because a row above says it already. */
  hideTrigger?: boolean;
  answeredInChat?: boolean;
  instrGroup?: readonly Message[];
}
