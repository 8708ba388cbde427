import type { ComponentType } from 'react';
import type { Agent } from '@/lib/records/agents';
import type { Channel, Message } from '@/lib/records/messages';
import type { PendingSend } from '@/store/types';

/**
 * Components of the conversation and the window's frame. `app` passes them in, as an area can't import other features.
 */
export interface ConversationParts {
  Stream: ComponentType<{
    channel: Channel;
    items: readonly Message[];
    pending: readonly PendingSend[];
    showDays?: boolean;
  }>;
  Activity: ComponentType<{
    channel: Channel;
    threadRootId: string | null;
    onHint: (hint: string | null) => void;
  }>;
  InactiveNote: ComponentType<{ agent: Agent }>;
  Resizer: ComponentType;
}
