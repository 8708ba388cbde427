/*
 * Hands the page's data and drawing functions down to the trace views through React context.
 */
import { createContext, type ReactNode } from 'react';
import type { CritterState } from '../critter/poses';
import type { KitLanguage } from '../language';
import type { ErrorBoxLabels } from '../tools/error-box';
import type { RunTraces } from './trace';

/** Everything that the trace views need from the page. */
export interface TraceRenderContext {
  /**
   * In milliseconds, like an item's `startedAt`. The duration of a running step grows only when a
   * new value is provided.
   */
  now: number;
  runs: RunTraces;
  nameOf: (agentId: string) => string;
  avatar: (agentId: string, mood: CritterState, size: number) => ReactNode;
  moduleIcon: (module: string, size: number) => ReactNode;
  moduleCategory: (module: string) => string | null;
  renderText: (text: string, kind: 'thought' | 'step') => ReactNode;
  errorLabels: ErrorBoxLabels;
  lang: KitLanguage;
  onOpenMessage: (messageId: string) => void;
}

/**
 * Null without a provider; the step rows then draw nothing.
 */
export const TraceContext = createContext<TraceRenderContext | null>(null);
