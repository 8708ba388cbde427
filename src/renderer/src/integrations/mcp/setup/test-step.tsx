/*
 * Renders the step that tests a local server or shows what the probe found at an online address.
 * TestStep chooses between the two by `isLocal`, and work starts only through `test` or `probeNow`
 * from the hooks. Failures kept in `note` appear below either one.
 */
import { Button } from 'bolm-ui/button';
import { translate } from '@/lib/texts/translate';
import { NoteLine, Step } from './step';
import type { Setup } from './use-setup';

const Hint = ({ children }: { children: string }) => <p className="mcps-hint">{children}</p>;

function LocalTest({ setup: { local, host, usable, prefilled, saving } }: { setup: Setup }) {
  const { testing, tested, changed, test } = local;
  // A running test comes first, so an earlier result isn't shown next to it. `tested` turns null
  // once the form no longer matches the tested draft, which brings back the button with the retest
  // hint.
  if (testing) return <NoteLine tone="busy">{translate('mcp.local.testing', { host })}</NoteLine>;
  if (tested) {
    const n = tested.tools.length;
    const key = n === 0 ? 'mcp.local.testNoTools' : 'mcp.local.testOk';
    return <NoteLine tone="ok">{translate(key, { n })}</NoteLine>;
  }
  return (
    <>
      <Button size="sm" disabled={!usable || !prefilled || saving} onClick={() => void test()}>
        {translate('mcp.local.test')}
      </Button>
      <Hint>{translate(changed ? 'mcp.local.retest' : 'arm.testHintLocal')}</Hint>
    </>
  );
}

function OnlineTest({ setup: { mode, probing } }: { setup: Setup }) {
  const { probe, busy, error, probeNow } = probing;
  // Reconnecting never probes, so there is no result to wait for.
  if (mode === 'reconnect') return <Hint>{translate('arm.testHintReconnect')}</Hint>;
  if (busy) return <NoteLine tone="busy">{translate('mcp.probing')}</NoteLine>;
  if (probe) {
    // A missing count is treated as 0.
    const n = probe.tools_count ?? 0;
    const key = { none: 'arm.probeOpen', oauth: 'arm.probeOauth', header: 'arm.probeKey' } as const;
    return <NoteLine tone="ok">{translate(key[probe.auth], { n })}</NoteLine>;
  }
  // An empty error means that no check has failed yet. After a failure the button is needed,
  // because `useProbe` doesn't retry an unchanged address by itself.
  if (!error) return <Hint>{translate('arm.testHintRemote')}</Hint>;
  return (
    <>
      <NoteLine tone="err">{error}</NoteLine>
      <Button size="sm" onClick={probeNow}>
        {translate('arm.recheck')}
      </Button>
    </>
  );
}

export function TestStep({ setup, n }: { setup: Setup; n: number }) {
  const { mode, isLocal, usable, local, probing, note } = setup;
  const done = isLocal ? local.tested !== null : probing.probe !== null;
  return (
    <Step
      n={n}
      title={translate(mode === 'reconnect' ? 'arm.stepConnect' : 'arm.stepTest')}
      off={!usable}
      done={usable && done}
    >
      {isLocal ? <LocalTest setup={setup} /> : <OnlineTest setup={setup} />}
      {note && !local.testing && (
        <NoteLine tone="err" detail={note.detail}>
          {note.text}
        </NoteLine>
      )}
    </Step>
  );
}
