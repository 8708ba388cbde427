import { activityText, sentenceCase } from 'bolm-ui/runs/sentences';
import type { Agent } from '@/lib/records/agents';
import { agentStateLabel, currentLang, translate } from '@/lib/texts/translate';

export const capitalised = (text: string): string => sentenceCase(text, currentLang());

export const stateWord = (state: string): string => capitalised(agentStateLabel(state));

/** Returns why the agent's last run failed, or a general text if the reason is unknown. */
export const lastRunFailureText = ({ status }: Agent): string =>
  status.current_activity
    ? activityText(status.current_activity, currentLang())
    : translate('ac.lastRunFailed');
