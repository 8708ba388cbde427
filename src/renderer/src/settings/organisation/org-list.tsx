/*
 * Renders one line for each organisation in the store, with the person's role in it and a button
 * that switches to it. A last row opens the creation of a new organisation. The component keeps no
 * state and loads nothing itself: it reads the list from the store and leaves the switch to
 * switchContext.
 */
import { Button } from 'bolm-ui/button';
import { translate } from '@/lib/texts/translate';
import { switchContext } from '@/store/session/orgs';
import { useStore } from '@/store/state';
import { OrgMark } from '@/ui/org-mark';
import { roleLabel } from '@/ui/org-role';
import { SettingsAddRow, SettingsCard, SettingsLine, SettingsPageHead } from '@/ui/settings-rows';
import { openCreateOrg } from '@/ui/window-events';

/** Lists the person's organisations. The personal context shows this instead of an organisation's own page. */
export function OrgListSection() {
  // An empty list needs no special case, because the heading and the row for a new organisation
  // are rendered anyway.
  const orgs = useStore((state) => state.orgs);
  return (
    <>
      <SettingsPageHead title={translate('settings.orgs')} sub={translate('orgset.personalIntro')} />
      <SettingsCard>
        {orgs.map(({ id, name, role, avatar_url }) => (
          <SettingsLine
            key={id}
            lead={<OrgMark id={id} name={name} logo={avatar_url} size={32} />}
            title={name}
            sub={roleLabel(role)}
            end={
              <Button
                size="sm"
                aria-label={`${translate('orgset.switchTo')}: ${name}`}
                onClick={() => void switchContext(id)}
              >
                {translate('orgset.switchTo')}
              </Button>
            }
          />
        ))}
        <SettingsAddRow onClick={openCreateOrg}>{translate('orgNew.title')}</SettingsAddRow>
      </SettingsCard>
    </>
  );
}
