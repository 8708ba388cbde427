import type { ComponentType } from 'react';
import type { BuiltView, MainViewId } from '@/store/main-views';
import type { AgentColRequest } from '@/store/types';

/** The code of the main views. Large ones come by `lazyView`, when they are first shown. */
export const mainViews: Partial<Record<MainViewId, ComponentType>> = {} satisfies Record<
  Exclude<BuiltView, 'agent'>,
  ComponentType
>;

/** The column in which an agent is looked at, edited and created. */
export const AgentColumn: ComponentType<{ request: AgentColRequest }> | null = null;
