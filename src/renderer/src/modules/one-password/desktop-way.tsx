/*
 * Draws the way to a link through the desktop app as five steps, from finding the app to trying
 * out a password. What is typed, chosen and running lives in `way`, which the caller passes in,
 * and `state` says whether the app was found. A list in `way.vaults` shows that the account step
 * worked and opens the choice of vaults; `linked` then marks that choice as done and opens the
 * probe. No progress is stored here: it is worked out from these values on each render.
 */
import type { OnePasswordPlace, OnePasswordState } from '@shared/bolm-bridge';
import { Button } from 'bolm-ui/button';
import { Checkbox } from 'bolm-ui/checkbox';
import { ConsentButton } from 'bolm-ui/consent-button';
import { Notice } from 'bolm-ui/notice';
import { Spinner } from 'bolm-ui/spinner';
import { TextField } from 'bolm-ui/text-field';
import { translate } from '@/lib/texts/translate';
import { getBridge } from '@/store/state';
import { OnePasswordProbe } from './probe';
import { biometricName, isPersonalVaultName } from './rules';
import type { OnePasswordSetupProps } from './setup-props';
import { OnePasswordErrorNotice, OnePasswordStep, OnePasswordSteps } from './step';
import type { DesktopWay } from './use-desktop-way';

interface DesktopWayProps extends Pick<OnePasswordSetupProps, 'm' | 'disabled'> {
  way: DesktopWay;
  state: OnePasswordState | undefined;
  setState: (state: OnePasswordState) => void;
  /** Whether agents already reach this person's 1Password through this computer. */
  linked: boolean;
}

/**
 * Builds a click handler: `open('settings')` does nothing yet and returns the function that calls
 * the bridge. Without a bridge, the click has no effect.
 */
const open = (place: OnePasswordPlace) => () => void getBridge()?.onePassword.open(place);

/**
 * An undefined number means that it isn't known, so the count is left out, whereas 0 is shown as a
 * count. A personal vault with 3 items gets both the count and the remark, and a vault with
 * neither gets an empty string.
 */
function vaultNote(title: string, items: number | undefined): string {
  const count =
    items === undefined
      ? []
      : items === 1
        ? translate('op.vaults.item')
        : translate('op.vaults.items', { n: items });
  // Parts that don't apply are empty lists, which `flat()` removes before joining, so no separator
  // is left over: `[[], 'note']` becomes `['note']`.
  return [count, isPersonalVaultName(title) ? translate('op.vaults.private') : []].flat().join(' · ');
}

/**
 * The choice is held as ids, so vaults with the same title stay apart. The boxes are locked while
 * saving, so that the choice on screen remains the one being saved. At least one vault is needed;
 * without it the button is disabled and a line below says so.
 */
function Vaults({ way, state, disabled }: DesktopWayProps) {
  return (
    <>
      <div className="op-vaults">
        {way.vaults?.map(({ id, title, items }) => (
          <Checkbox
            key={id}
            checked={way.chosen.includes(id)}
            onChange={(on) => way.choose(id, on)}
            sub={vaultNote(title, items)}
            disabled={way.saving}
          >
            {title}
          </Checkbox>
        ))}
      </div>
      <Notice icon="lock">{translate('op.vaults.limit')}</Notice>
      {state?.otherUser && (
        <Notice tone="warn">
          {translate('op.connected.otherUser')} {translate('op.takeOver')}
        </Notice>
      )}
      <OnePasswordErrorNotice code={way.code} />
      {way.error && (
        <Notice tone="error" role="alert">
          {way.error}
        </Notice>
      )}
      <ConsentButton
        variant="primary"
        loading={way.saving}
        disabled={disabled || way.chosen.length === 0}
        onClick={way.save}
      >
        {translate('op.vaults.button')}
      </ConsentButton>
      {way.chosen.length === 0 && <p>{translate('op.vaults.none')}</p>}
    </>
  );
}

function Account({ way, state, disabled }: DesktopWayProps) {
  // Spaces alone don't count as an account. The Enter key needs this condition as well as the
  // button, because a key press in the field doesn't pass through the button's `disabled`.
  const ready = Boolean(state?.appFound && way.account.trim()) && !disabled;
  return (
    <>
      <TextField
        label={translate('op.account.label')}
        placeholder={translate('op.account.placeholder')}
        value={way.account}
        autoComplete="off"
        spellCheck={false}
        disabled={way.connecting}
        onChange={(event) => way.setAccount(event.target.value)}
        onKeyDown={(event) => {
          // `ready` says nothing about an attempt that is already running; the field's own
          // `disabled` covers that time.
          if (event.key === 'Enter' && ready) way.connect();
        }}
      />
      <OnePasswordErrorNotice code={way.code} />
      <Button variant="primary" loading={way.connecting} disabled={!ready} onClick={way.connect}>
        {translate('op.account.button')}
      </Button>
      {way.connecting && (
        <p className="mod-line" role="status">
          <Spinner size={14} label="" />
          {translate('op.account.waiting', { unlock: biometricName() })}
        </p>
      )}
    </>
  );
}

/** The steps that connect 1Password through its app on this computer. */
export function DesktopWaySteps(props: DesktopWayProps) {
  const { m, way, state, setState, linked, disabled } = props;
  // Also false while `state` is still undefined. The message that the app is missing therefore
  // checks `state` as well, so it doesn't appear before the answer is there.
  const found = state?.appFound === true;
  // An empty list of vaults counts as confirmed too, since only null means that the account hasn't
  // answered. `linked` is enough by itself, because the vaults may not have been loaded when an
  // existing link is shown.
  const confirmed = linked || way.vaults !== null;
  // Taken from the module's record rather than from `way.chosen`, so the finished step names the
  // vaults of the link itself.
  const names = (m.local?.vaults ?? []).map(({ title }) => `„${title}“`).join(', ');
  // The name of the unlock method stands in for the platform. If `biometricName` worded it
  // differently, Windows would get the text for the Mac.
  const isWindows = biometricName() === 'Windows Hello';
  // `settled` is 0 before the account has answered, 1 once it has, and 2 when the link exists,
  // because `linked` makes `confirmed` true as well.
  return (
    <OnePasswordSteps settled={Number(confirmed) + Number(linked)}>
      <OnePasswordStep
        n={1}
        title={translate('op.app.title')}
        hint={found ? undefined : translate('op.app.text')}
        done={found}
        check={translate('op.app.found')}
      >
        {state && !found && (
          <>
            <p>{translate('op.app.missing')}</p>
            <div className="op-buttons">
              <Button icon="refresh" onClick={() => void getBridge()?.onePassword.get().then(setState)}>
                {translate('op.recheck')}
              </Button>
              <Button iconEnd="external" onClick={open('download')}>
                {translate('op.app.download')}
              </Button>
            </div>
          </>
        )}
      </OnePasswordStep>
      <OnePasswordStep
        n={2}
        title={translate('op.allow.title')}
        hint={confirmed ? undefined : translate('op.allow.text')}
        done={confirmed}
        check={translate('op.allow.ok')}
      >
        {!confirmed && (
          <>
            <Button iconEnd="external" disabled={!found} onClick={open('settings')}>
              {translate('op.allow.button')}
            </Button>
            <button type="button" className="mod-link" onClick={open('security')}>
              {translate(isWindows ? 'op.allow.unlockWin' : 'op.allow.unlockMac')}
            </button>
          </>
        )}
      </OnePasswordStep>
      <OnePasswordStep
        n={3}
        title={translate('op.account.title')}
        hint={confirmed ? undefined : translate('op.account.text')}
        done={confirmed}
        check={translate('op.account.ok')}
      >
        {!confirmed && <Account {...props} />}
      </OnePasswordStep>
      <OnePasswordStep
        n={4}
        title={translate('op.vaults.title')}
        hint={linked ? undefined : translate('op.vaults.text')}
        done={linked}
        check={translate('op.vaults.ok', { names })}
      >
        {!linked && way.vaults && <Vaults {...props} />}
      </OnePasswordStep>
      <OnePasswordStep n={5} title={translate('op.probe.title')} hint={translate('op.probe.text')}>
        {linked && <OnePasswordProbe module={m.module_name} disabled={disabled} />}
      </OnePasswordStep>
    </OnePasswordSteps>
  );
}
