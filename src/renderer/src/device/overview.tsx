/*
 * Renders the summary card of the device page from the current settings: a headline with the
 * access level, and three fixed facts below it. It changes no setting itself, as its button only
 * leads to the switch that does.
 */
import type { DeviceSettingsView } from '@shared/bolm-bridge';
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { translate } from '@/lib/texts/translate';
import { ENABLED_SWITCH_ID } from './control-section';

function goToSwitch(): void {
  const control = document.getElementById(ENABLED_SWITCH_ID);
  // Scrolls before it focuses, and keeps the focus from scrolling again, so that the switch stays
  // in the middle.
  control?.scrollIntoView({ block: 'center' });
  control?.focus({ preventScroll: true });
}

/**
 * The literal types from `as const` let the keys built below, such as 'dev.canSub', be checked
 * against the catalog.
 */
const FACTS = [
  ['can', 'pointer'],
  ['cannot', 'lock'],
  ['stop', 'stop'],
] as const;

/** Summarises the page: what agents may do now, what they can and can never do, and how to stop them. */
export function Overview({ view: { enabled, level } }: { view: DeviceSettingsView }) {
  // `undefined` leaves the data-on attribute out, whereas `false` would be written as "false".
  return (
    <section className="dev-overview" data-on={enabled || undefined} aria-label={translate('dev.now')}>
      <header>
        <span className="dev-overview-mark">
          <Icon name={enabled ? 'monitor' : 'shield'} size={18} />
        </span>
        <p>
          <b>{translate(enabled ? 'dev.now.on' : 'dev.now.off')}</b>
          <span>{translate(enabled ? `dev.now.${level}` : 'dev.now.offSub')}</span>
        </p>
        <Button size="sm" onClick={goToSwitch}>
          {translate('dev.now.change')}
        </Button>
      </header>
      <dl>
        {FACTS.map(([fact, icon]) => (
          <div key={fact}>
            <dt>
              <Icon name={icon} size={14} />
              {translate(`dev.${fact}`)}
            </dt>
            <dd>{translate(`dev.${fact}Sub`)}</dd>
          </div>
        ))}
      </dl>
    </section>
  );
}
