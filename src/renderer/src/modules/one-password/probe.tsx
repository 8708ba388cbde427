/*
 * Runs a trial request for one secret of a module and shows which item it found, or why it failed.
 * `useAttempt` supplies the busy state and the error, while the component keeps the last result.
 * That result also shapes the button, which then offers another run and becomes less prominent.
 */
import { Button } from 'bolm-ui/button';
import { Notice } from 'bolm-ui/notice';
import { useState } from 'react';
import type { ModuleSecretProbe } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { useAttempt } from '@/ui/use-attempt';
import { onePasswordErrorCode } from './rules';
import { OnePasswordErrorNotice } from './step';

interface OnePasswordProbeProps {
  module: string;
  disabled: boolean;
  /** Makes the button less prominent, where something else is the main step. */
  quiet?: boolean;
}

/** Lets the service use one password as an agent would. The response only names the item, never the password. */
export function OnePasswordProbe({ module, disabled, quiet }: OnePasswordProbeProps) {
  const [result, setResult] = useState<ModuleSecretProbe | null>(null);
  // The error is a code here, not a message: `onePasswordErrorCode` derives it from what was
  // thrown, and the notice below finds the words.
  const { busy, error: code, attempt } = useAttempt(onePasswordErrorCode);
  const run = () =>
    attempt(async () => {
      // Cleared before the request, so that an earlier success doesn't stand beside the error of a
      // new run.
      setResult(null);
      // The `!` expects an API to be present. The call sits inside `attempt`, so a rejected
      // request ends up in `code`.
      setResult(await getApi()!.probeModuleSecret(module));
    });
  return (
    <>
      {result && (
        <Notice tone="ok" role="status">
          {translate('op.probe.ok', {
            field: translate(`op.probe.field.${result.field}`),
            item: result.item_title,
          })}
          {!result.has_website && result.field !== 'totp' && <p>{translate('op.probe.noWebsite')}</p>}
        </Notice>
      )}
      <OnePasswordErrorNotice code={code} />
      <Button
        variant={result || quiet ? 'secondary' : 'primary'}
        loading={busy}
        disabled={disabled}
        onClick={run}
      >
        {translate(result ? 'op.probe.again' : 'op.probe.button')}
      </Button>
    </>
  );
}
