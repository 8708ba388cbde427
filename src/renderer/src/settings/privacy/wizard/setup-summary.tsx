/*
 * Lists what a setup plan would switch on or off, as the wizard's last step before saving. It
 * keeps no state and takes its values from the plan that is also sent, so the list and the saved
 * changes can't drift apart.
 */
import { translate } from '@/lib/texts/translate';
import { joinWithAnd } from '../advice';
import type { PrivacySetupPlan } from './plan';

/**
 * React would write `data-on="false"` for false, which a selector for the bare attribute still
 * matches. Undefined leaves the attribute out.
 */
const State = ({ label, on }: { label: string; on: boolean }) => (
  <li>
    <span>{label}</span>{' '}
    <b data-on={on || undefined}>{translate(on ? 'privacy.wizard.on' : 'privacy.wizard.off')}</b>
  </li>
);

/**
 * `autoDetect` has three states: null shows that detection is missing, while true and false show a
 * normal row. Without protection the plan leaves modules as they are, so one sentence replaces
 * both module lists.
 */
export function SetupSummary({ plan }: { plan: PrivacySetupPlan }) {
  const { enabled, autoDetect, images, categoriesOn, modules, terms } = plan;
  // Returns an empty string if no module has the given state. The conditions below rely on this to
  // leave out the line.
  const names = (on: boolean) =>
    modules
      .filter((module) => module.on === on)
      .map(({ display_name }) => display_name)
      .join(', ');
  return (
    <div>
      <h3 className="setup-question">{translate('privacy.wizard.summary')}</h3>
      <ul className="setup-summary">
        <State label={translate('privacy.wizard.sumMain')} on={enabled} />
        {autoDetect === null ? (
          <li>{translate('privacy.wizard.sumAutoMissing')}</li>
        ) : (
          <State label={translate('privacy.wizard.sumAuto')} on={autoDetect} />
        )}
        {autoDetect && <State label={translate('privacy.wizard.sumImages')} on={Boolean(images)} />}
        {categoriesOn.length > 0 && (
          <li>
            {translate('privacy.wizard.sumCategories', {
              list: joinWithAnd(categoriesOn.map((code) => translate(`privacy.cat.${code}`))),
            })}
          </li>
        )}
        {modules.length === 0 && <li>{translate('privacy.wizard.sumModulesNone')}</li>}
        {modules.length > 0 && !enabled && <li>{translate('privacy.wizard.sumModulesSame')}</li>}
        {enabled && names(true) && <li>{translate('privacy.wizard.sumModulesOn', { list: names(true) })}</li>}
        {enabled && names(false) && (
          <li>{translate('privacy.wizard.sumModulesOff', { list: names(false) })}</li>
        )}
        {terms.length > 0 && <li>{translate('privacy.wizard.sumTerms', { list: terms.join(', ') })}</li>}
      </ul>
    </div>
  );
}
