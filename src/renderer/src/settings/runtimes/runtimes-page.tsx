import { translate } from '@/lib/texts/translate';
import { SettingsPageHead } from '@/ui/settings-rows';
import { ClaudeRuntimeCard } from './claude-runtime-card';
import { CodexRuntimeCard } from './codex-runtime-card';
import './texts';
import './runtimes.css';

export const RuntimesPage = () => (
  <>
    <SettingsPageHead title={translate('settings.runtimes')} sub={translate('rt.intro')} />
    <ClaudeRuntimeCard />
    <CodexRuntimeCard />
  </>
);
