/*
 * Maps the modules in the settings to rows of the shared source list, each with an example text
 * and advice on whether protection is recommended. The effective switch state feeds both the
 * switch and the advice. Switching one row or all rows produces an edit for the parent; nothing is
 * stored here.
 */
import { Icon } from 'bolm-ui/icon';
import type { PrivacyModuleEntry } from '@/lib/api/privacy-settings';
import { currentLang, translate } from '@/lib/texts/translate';
import { ModuleIcon } from '@/ui/module-icon';
import { modulePrivacyAdvice, modulePrivacyRecommended, privacyAdviceText } from '../advice';
import { moduleScope, privacyLockReason, privacyOptionActive } from '../locks';
import type { PrivacySectionProps } from './section-props';
import { SourceList } from './source-list';

/**
 * Shows the advice and, if the current choice goes against it, a second line. For a module where
 * protection isn't needed, the effective state decides, so a stored "on" that has no effect gives
 * no second line.
 */
function ModulePrivacyAdvice({ module, isOn }: { module: PrivacyModuleEntry; isOn: boolean }) {
  const recommended = modulePrivacyRecommended(module);
  // While pseudonymisation is off, every switch shows as off. That alone is no decision against the recommendation.
  const isAgainst = recommended ? !module.enabled : isOn;
  // React writes false into data attributes as text, so a style that tests for the attribute would
  // still match. Undefined leaves the attribute out.
  return (
    <>
      <span className="privacy-advice" data-recommended={recommended || undefined}>
        <b>{translate(recommended ? 'privacy.advice.recommended' : 'privacy.advice.notNeeded')}</b> ·{' '}
        {privacyAdviceText(modulePrivacyAdvice(module, currentLang()))}
      </span>
      {isAgainst && (
        <span className="privacy-advice" data-warn={recommended || undefined}>
          <Icon name="info" size={12} />{' '}
          {translate(recommended ? 'privacy.advice.offAgainst' : 'privacy.advice.onAgainst')}
        </span>
      )}
    </>
  );
}

export function PrivacyModulesSection({ settings, canEdit, onEdit }: PrivacySectionProps) {
  // The example falls back to the other language if the preferred one is missing or empty. Any
  // interface language other than English tries German first.
  const [first, second] = currentLang() === 'en' ? (['en', 'de'] as const) : (['de', 'en'] as const);
  return (
    <SourceList
      title={translate('privacy.modules')}
      intro={translate('privacy.modulesIntro')}
      empty={translate('state.privacyModulesHint')}
      sources={settings.modules.map((module) => {
        const on = privacyOptionActive(settings, 'modules', module.enabled);
        // The module name serves as the row id and comes back in onChange as the key of the edit.
        return {
          id: module.name,
          lead: <ModuleIcon name={module.name} icon={module.icon} size={18} box={32} />,
          title: module.display_name,
          sub: (
            <>
              {module.example?.[first] || module.example?.[second]}
              <ModulePrivacyAdvice module={module} isOn={on} />
            </>
          ),
          label: translate('privacy.moduleFor', { name: module.display_name }),
          on,
        };
      })}
      scope={moduleScope(settings)}
      lock={privacyLockReason(settings, 'modules')}
      canEdit={canEdit}
      onChange={(name, on) => onEdit({ modules: { [name]: on } })}
      onChangeAll={(on) => onEdit({ all_modules: on })}
    />
  );
}
