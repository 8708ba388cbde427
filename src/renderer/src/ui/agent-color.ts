/*
 * Derives an agent's colour from its look; without an agent, only the id goes into that look.
 */
import { agentLookOf, colorOfLook } from 'bolm-ui/critter/look';
import type { Agent } from '@/lib/records/agents';

export const agentColor = (
  agent: Pick<Agent, 'icon' | 'avatar_color'> | null | undefined,
  id: string | null | undefined,
): string => colorOfLook(agentLookOf({ id, icon: agent?.icon, avatar_color: agent?.avatar_color }));
