import { AsyncLocalStorage } from 'node:async_hooks';
import type { ToolRequest } from '../requests';

/** The agent whose action runs right now. */
export const actingAgent = new AsyncLocalStorage<ToolRequest['agent']>();
