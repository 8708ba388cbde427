/*
 * Lists how far pseudonymisation reaches for each runtime and for two further sources of data. The
 * rows are fixed, and only the Codex row depends on the store, where it switches between the
 * normal text and a warning. The last row carries a lock because its data is not covered.
 */
import { Icon } from 'bolm-ui/icon';
import { RuntimeLogo } from 'bolm-ui/runtime';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { SettingsCard, SettingsLine } from '@/ui/settings-rows';

const logo = (id: string) => <RuntimeLogo id={id} size={32} />;

/** Shows what is pseudonymised, for each runtime and source of data. */
export function PrivacyRuntimeTable() {
  // Only the exact value 'unavailable' brings up the warning. While the store has no Codex state,
  // the comparison is false and the row shows the normal text.
  const codexOff = useStore((state) => state.codex?.pseudonymization === 'unavailable');
  return (
    <SettingsCard>
      <SettingsLine lead={logo('claude_code')} title="Claude Code" sub={translate('privacy.rt.full')} />
      <SettingsLine
        lead={logo('codex')}
        title="Codex"
        sub={
          codexOff ? (
            <span className="privacy-warn">{translate('privacy.rt.codexOff')}</span>
          ) : (
            translate('privacy.rt.full')
          )
        }
      />
      <SettingsLine
        lead={logo('zavi')}
        title={translate('privacy.rt.zaviName')}
        sub={translate('privacy.rt.zavi')}
      />
      <SettingsLine lead="plug" title={translate('privacy.rt.mcpName')} sub={translate('privacy.rt.mcp')} />
      <SettingsLine
        lead="bolt"
        title={translate('privacy.rt.sideName')}
        sub={translate('privacy.rt.side')}
        end={
          <>
            <Icon name="lock" size={14} />
            {translate('privacy.rt.notCovered')}
          </>
        }
      />
    </SettingsCard>
  );
}
