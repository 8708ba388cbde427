import type { ComponentType } from 'react';
import type { AgentColRequest } from '@/store/types';

/** The views that can take the channel's place, in the order of the sidebar. */
export const AREA_IDS = ['threads', 'board', 'files', 'memory', 'modules'] as const;
export type AreaId = (typeof AREA_IDS)[number];

type AreaViews = Partial<Record<AreaId, ComponentType>> & {
  /** The column in which an agent is looked at, edited and created. */
  agent?: ComponentType<{ request: AgentColRequest }>;
};

/** What this version can show. Sidebar, search and menus offer nothing that is not in here. */
export const areaViews: AreaViews = {};
