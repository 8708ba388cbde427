import { ThreadPanel } from '@/conversation/thread-panel';
import { ChannelMembersPanel } from '@/frame/channel-members-panel';
import { RunStepsPanel } from '@/runs/run-steps-panel';
import { closePanel } from '@/store/panels';
import type { PanelRef } from '@/store/types';
import { AreaPanelHost } from '@/ui/area/area-panel';
import { LaterPanel } from './later';

/** Keyed by the panel's id: another id builds a fresh panel. */
export function SidePanel({ kind, id }: PanelRef) {
  if (kind === 'thread') return <ThreadPanel key={id} rootId={id} />;
  if (kind === 'run') return <RunStepsPanel key={id} runId={id} />;
  if (kind === 'members') return <ChannelMembersPanel key={id} channelId={id} />;
  if (kind === 'area') return <AreaPanelHost />;
  return <LaterPanel onClose={closePanel} />;
}
