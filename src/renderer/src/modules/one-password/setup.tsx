/*
 * Chooses between two views of the 1Password module: a summary of the person's own working
 * connection, or the steps for connecting with the app or a token. The state from the bridge and
 * the stored record together decide which way is offered and selected. Both ways live in hooks
 * called here, so what they hold outlasts switching between the step lists. A successful save
 * passes through a wrapper that keeps the steps visible before it hands the record to the parent.
 */
import { Button } from 'bolm-ui/button';
import { useEffect, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { getBridge } from '@/store/state';
import { SegmentedControl } from '@/ui/segmented-control';
import { useBridgeState } from '@/ui/use-bridge-state';
import { ConnectedView } from './connected-view';
import { DesktopWaySteps } from './desktop-way';
import { biometricName, desktopAppSupport, isLinkedHere, type Way } from './rules';
import type { OnePasswordSetupProps } from './setup-props';
import { GoodToKnowNote } from './step';
import { TokenWaySteps } from './token-way';
import { useDesktopWay } from './use-desktop-way';
import { useTokenWay } from './use-token-way';
import '../texts';
import './texts';
import './one-password.css';

/** The setup that gives agents access to 1Password, through its app on this computer or with a token. */
export function OnePasswordSetup(props: OnePasswordSetupProps) {
  const { m, disabled, onModule, onTyped } = props;
  const link = getBridge()?.onePassword;
  // The setter is passed on as well, so that a state returned by a disconnect can be shown
  // directly.
  const [state, setState] = useBridgeState(link);
  // Null means that the person hasn't chosen in this dialog yet, so the stored way applies.
  const [chosenWay, setWay] = useState<Way | null>(null);
  /** Whether to show the setup instead of the summary. It also stays visible after the person has finished it. */
  const [inSetup, setInSetup] = useState(false);
  const taking = {
    ...props,
    // A saved record can satisfy canView at once. Without this flag the summary would replace the
    // steps, and the person wouldn't see the result or the test run.
    onModule: (...saved: Parameters<typeof onModule>) => {
      setInSetup(true);
      onModule(...saved);
    },
  };
  // Both hooks run whichever way is shown, because React needs the same hooks in the same order in
  // every render.
  const desktop = useDesktopWay(taking, state);
  const token = useTokenWay(taking, setState);

  // A typed token must not get lost, because 1Password shows it only once.
  const typed = token.token !== '';
  // The cleanup withdraws the report when the setup is closed, so the parent doesn't go on
  // guarding an entry that no longer exists.
  useEffect(() => {
    onTyped(typed);
    return () => onTyped(false);
  }, [typed, onTyped]);

  const support = desktopAppSupport(link !== undefined, state);
  const stored = m.local?.way;
  // Without support for the app the token is the only way, even if "desktop" is stored. With
  // support, a stored "token" and no choice gives "token", and nothing stored gives "desktop".
  const way = support === 'yes' ? (chosenWay ?? stored ?? 'desktop') : 'token';
  /** The stored token no longer works. The steps for a new one are then more useful than the summary. */
  const expired = stored === 'token' && m.status === 'error';
  // A connection whose source isn't the person, such as one from the organisation, doesn't get the
  // summary; the setup is shown instead.
  const canView = m.connected && m.source === 'user' && stored !== undefined && !expired;

  if (canView && !inSetup) {
    const change = (lost: boolean) => {
      // Preselects the way the person probably wants: a lost app connection leads back to
      // "desktop", a working one to "token", and a stored token to "desktop".
      setWay(lost || stored === 'token' ? 'desktop' : 'token');
      setInSetup(true);
    };
    return (
      <ConnectedView
        m={m}
        local={{ ...m.local, way: stored }}
        state={state}
        disabled={disabled}
        onChange={change}
      />
    );
  }
  const hints = {
    yes: '',
    old: translate('op.way.desktopOld'),
    no: translate('op.way.desktopUnavailable'),
  };
  return (
    <div className="op-setup">
      {canView && (
        <Button
          className="op-back"
          size="sm"
          variant="ghost"
          icon="chevronLeft"
          onClick={() => setInSetup(false)}
        >
          {translate('op.back')}
        </Button>
      )}
      <p>{translate('op.intro')}</p>
      <div className="op-way">
        <h3>{translate('op.choose')}</h3>
        {support === 'yes' && (
          <SegmentedControl
            fill
            label={translate('op.choose')}
            value={way}
            onChange={setWay}
            options={[
              { value: 'desktop', label: translate('op.way.desktopShort') },
              { value: 'token', label: translate('op.way.token') },
            ]}
          />
        )}
        <p>
          {translate(`op.way.${way}Hint`, { unlock: biometricName() })} {hints[support]}
        </p>
      </div>
      {way === 'desktop' ? (
        <DesktopWaySteps
          m={m}
          disabled={disabled}
          way={desktop}
          state={state}
          setState={setState}
          linked={isLinkedHere(m, state)}
        />
      ) : (
        <TokenWaySteps m={m} disabled={disabled} way={token} />
      )}
      <GoodToKnowNote way={way} />
    </div>
  );
}
