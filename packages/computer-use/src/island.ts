export interface IslandNote {
  agentId: string | null;
  name: string;
  text: string;
  channelId: string | null;
  orgId: string | null;
  threadRootId: string | null;
  messageId: string | null;
  appFocused: boolean;
}

/** Whether the island shows this note in place of a system notification: there is no island yet. */
export const islandNote = (_note: IslandNote): boolean => false;
