/*
 * Chooses the component for an open side panel by its kind and hands the panel's id on under the
 * prop name that the component expects. Two of the panels are loaded only when they are first
 * rendered. The id also serves as the React key.
 */
import type { ComponentType } from 'react';
import { ThreadPanel } from '@/conversation/thread-panel';
import { PreviewPanel } from '@/previews/preview-panel';
import { RunStepsPanel } from '@/runs/run-steps-panel';
import type { PanelKind, PanelRef } from '@/store/types';
import { AreaPanelHost } from '@/ui/area/area-panel';
import { lazyView } from '@/ui/lazy-view';

const ChannelMembersPanel = lazyView(
  async () => (await import('@/frame/channel-members-panel')).ChannelMembersPanel,
);

const ActivityPanel = lazyView(async () => (await import('@/agents/history/activity-panel')).ActivityPanel);

/**
 * The type requires an entry for each `PanelKind`, so a new kind doesn't compile until it is added
 * here, if only as null.
 */
const PANELS: Record<PanelKind, ComponentType<{ id: string }> | null> = {
  thread: ({ id }) => <ThreadPanel rootId={id} />,
  // Profiles open in the agent column.
  profile: null,
  run: ({ id }) => <RunStepsPanel runId={id} />,
  members: ({ id }) => <ChannelMembersPanel channelId={id} />,
  activity: ({ id }) => <ActivityPanel agentId={id} />,
  preview: ({ id }) => <PreviewPanel previewId={id} />,
  area: AreaPanelHost,
};

/** Renders the open side panel. When `id` changes, the panel starts again without its previous state. */
export function SidePanel({ kind, id }: PanelRef) {
  // For `profile` this is null, and nothing is rendered.
  const Panel = PANELS[kind];
  return Panel ? <Panel key={id} id={id} /> : null;
}
