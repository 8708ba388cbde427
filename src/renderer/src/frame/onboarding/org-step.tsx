/*
 * Asks for whom the agents are meant and, for a team, creates the organisation first. The email
 * address supplies the initial choice and name. The team path goes through `leaveColumnForm`, so
 * that unsaved edits elsewhere are dealt with before the workspace switches. Both paths end by
 * setting `orgDone`, after which the card moves on to the agent steps.
 */
import { ChoiceRow } from 'bolm-ui/choice-row';
import { Icon } from 'bolm-ui/icon';
import { TextField } from 'bolm-ui/text-field';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { leaveColumnForm } from '@/store/place/column-form';
import { createOrganization } from '@/store/session/orgs';
import { getState } from '@/store/state';
import { toastFailure } from '@/ui/use-request';
import { changeOnboarding } from './onboarding-state';
import { StepFrame } from './step-frame';
import { companyMailDomain } from './steps';

const CHOICES = [
  { id: 'me', icon: 'user', title: 'ob.org.me', sub: 'ob.org.meSub' },
  { id: 'team', icon: 'users', title: 'ob.org.team', sub: 'ob.org.teamSub' },
] as const;

/** Asks whether the person works alone or in a team. Only people without an organisation see this step. */
export function OrgStep({ storageKey }: { storageKey: string }) {
  const [company] = useState(() => companyMailDomain(getState().profile?.user.email ?? ''));
  const [choice, setChoice] = useState<'me' | 'team'>(company ? 'team' : 'me');
  const [name, setName] = useState(company);
  const [busy, setBusy] = useState(false);

  const goOn = async () => {
    if (choice === 'team') {
      // Stays set after a success, because the step then disappears. Only a failure has to release
      // the form again.
      setBusy(true);
      try {
        // Switches to the new organisation, which has an onboarding of its own.
        await createOrganization(name.trim());
      } catch (failure) {
        toastFailure('ob.orgFailed', failure);
        setBusy(false);
        // Leaves `orgDone` unset, so the question stays open with the typed name and the person
        // can try again.
        return;
      }
    }
    // By now the context may be the new organisation, but `storageKey` still names the one in
    // which the question was asked.
    changeOnboarding(storageKey, { orgDone: true });
  };

  return (
    <StepFrame
      title={translate('ob.org.title')}
      lead={translate('ob.org.lead')}
      primary={translate('ob.next')}
      disabled={choice === 'team' && name.trim() === ''}
      busy={busy}
      onPrimary={() => (choice === 'team' ? leaveColumnForm(() => void goOn()) : void goOn())}
    >
      <div role="radiogroup" aria-label={translate('ob.org.title')} className="ob-choices">
        {CHOICES.map(({ id, icon, title, sub }) => (
          <ChoiceRow
            key={id}
            on={choice === id}
            disabled={busy}
            lead={<Icon name={icon} size={18} />}
            title={translate(title)}
            sub={translate(sub)}
            onClick={() => setChoice(id)}
          />
        ))}
      </div>
      {choice === 'team' && (
        <TextField
          autoFocus
          label={translate('ob.org.name')}
          placeholder={translate('ob.org.namePh')}
          value={name}
          maxLength={80}
          disabled={busy}
          onChange={(event) => setName(event.target.value)}
        />
      )}
    </StepFrame>
  );
}
