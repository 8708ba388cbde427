/*
 * Renders the first step of the setup dialog, in which the person enters an address or pastes a
 * configuration. Each change goes to `changeAddress` in the shared `setup` object, whose derived
 * `input` and `target` then decide what appears below the field. That is a choice between several
 * pasted servers, the kind of server, or a reason why the address can't be used.
 */
import { shortAddress } from '@shared/mcp-address';
import { Button } from 'bolm-ui/button';
import { ChoiceRow } from 'bolm-ui/choice-row';
import { Icon } from 'bolm-ui/icon';
import { TextField } from 'bolm-ui/text-field';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { getBridge } from '@/store/state';
import { missingHeaders } from './form';
import { NoteLine, Step } from './step';
import type { Setup } from './use-setup';

/**
 * Offers to switch on local servers. A rejected call shows no message and only ends the loading
 * state. The button doesn't hide itself after a success: it disappears when `switchedOff` in the
 * setup becomes false.
 */
function TurnOn() {
  const [busy, setBusy] = useState(false);
  const turnOn = () => {
    setBusy(true);
    void getBridge()
      ?.mcpLocal.setEnabled(true)
      .catch(() => {})
      .finally(() => setBusy(false));
  };
  return (
    <div className="mcps-off">
      <NoteLine tone="info">{translate('mcp.addInput.off')}</NoteLine>
      <Button size="sm" loading={busy} onClick={turnOn}>
        {translate('mcp.addInput.turnOn')}
      </Button>
    </div>
  );
}

/** Says which kind of server the entered address belongs to, or why it can't be used. */
function Recognised({ form, input, target, isLocal, unavailable, switchedOff }: Setup) {
  // The order matters: the first case that applies hides the rest. Whether local servers can be
  // used at all comes before any complaint about the input.
  if (unavailable) return <NoteLine tone="info">{translate('arm.mcpLocalNone')}</NoteLine>;
  if (switchedOff) return <TurnOn />;
  if (input.kind === 'invalid')
    return <NoteLine tone="err">{translate(`mcp.addInput.err.${input.reason}`)}</NoteLine>;
  // There is also no target when a pasted configuration has several servers and none is picked
  // yet.
  if (!target) return <p className="mcps-hint">{translate('arm.mcpAddrHint')}</p>;
  // For an online server, only the header of the sign-in is sent. If `Authorization` and `X-Team`
  // were pasted, the note names `X-Team`.
  const missing = missingHeaders(form, target);
  return (
    <>
      <p className="mcps-hint">
        <Icon name={isLocal ? 'monitor' : 'globe'} size={14} />{' '}
        {translate(isLocal ? 'arm.kindLocal' : 'arm.kindRemote')}
      </p>
      {missing.length > 0 && (
        <NoteLine tone="info">{translate('mcp.missingHeaders', { names: missing.join(', ') })}</NoteLine>
      )}
    </>
  );
}

export function AddressStep({ setup }: { setup: Setup }) {
  const { mode, form, input, target, isLocal, usable, changeAddress, probing, local } = setup;
  const title = translate('mcp.local.url');
  // A new sign-in belongs to the existing address, so it is shown as plain text and the step
  // counts as done.
  if (mode === 'reconnect') {
    return (
      <Step n={1} title={title} done>
        <code className="mcps-address">{target?.url}</code>
      </Step>
    );
  }
  // A single pasted server is chosen by `targetOf` without a pick, so the list needs at least two.
  // Its index is stored as `form.pick`, which is why the entries must not be filtered or sorted
  // here. Typing resets the pick to null, as an old index could point to a different server in the
  // new text.
  const entries = input.kind === 'json' && input.entries.length > 1 ? input.entries : [];
  return (
    <Step n={1} title={title} done={usable}>
      <TextField
        label={title}
        quietLabel
        mono
        data-autofocus
        autoComplete="off"
        spellCheck={false}
        placeholder="https://mcp.example.com/mcp"
        value={form.address}
        aria-invalid={input.kind === 'invalid' || undefined}
        onChange={(event) => changeAddress({ address: event.target.value, pick: null })}
        onKeyDown={(event) => {
          // Enter does nothing until the address is usable.
          if (event.key !== 'Enter' || !usable) return;
          event.preventDefault();
          // An online address is probed at once. A local server is tested instead, unless a test
          // is running or has already succeeded for it.
          if (!isLocal) probing.probeNow();
          else if (!local.tested && !local.testing) void local.test();
        }}
      />
      {entries.length > 0 && (
        <div role="radiogroup" aria-label={translate('mcp.addInput.pick')} className="mcps-pick">
          <p className="mcps-hint">{translate('mcp.addInput.pick')}</p>
          {entries.map(({ name, kind, url }, i) => (
            <ChoiceRow
              key={i}
              compact
              on={form.pick === i}
              lead={<Icon name={kind === 'remote' ? 'globe' : 'monitor'} size={16} />}
              title={name || shortAddress(url)}
              sub={url}
              onClick={() => changeAddress({ address: form.address, pick: i })}
            />
          ))}
        </div>
      )}
      <Recognised {...setup} />
    </Step>
  );
}
