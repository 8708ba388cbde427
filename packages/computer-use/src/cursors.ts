import type { ToolRequest } from './requests';

export function registerCursorsIPC(): void {}

/** What an agent does at a place on the screen, in screen points; null when it acts without one, as by typing. */
export function cursorsAct(
  _agent: NonNullable<ToolRequest['agent']>,
  _action: 'move' | 'click' | 'scroll' | 'type',
  _at: { x: number; y: number } | null,
): void {}
