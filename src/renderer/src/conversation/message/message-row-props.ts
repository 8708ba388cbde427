import type { Channel, Message } from '@/lib/records/messages';

/** How a message stands on the page: `pairR` is the agent drawn on the person's side. */
export type RowLook = 'mine' | 'human' | 'agent' | 'pairL' | 'pairR';

export interface MessageRowProps {
  message: Message;
  channel: Channel;
  inThread: boolean;
  /** When the list was opened, in ms. */
  openedAt: number;
  /** Continues the row above. */
  grouped?: boolean;
  last?: boolean;
  /** The list shows who wrote. */
  foot?: boolean;
  status?: boolean;
  look?: RowLook | null;
  /** Stands in a fold. */
  small?: boolean;
  /** What woke the agent was just told. */
  hideTrigger?: boolean;
  answeredInChat?: boolean;
  instrGroup?: readonly Message[];
}
