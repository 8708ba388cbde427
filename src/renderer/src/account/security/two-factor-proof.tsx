import { TextField } from 'bolm-ui/text-field';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { currentLang, translate } from '@/lib/texts/translate';
import { useAttempt } from '@/ui/use-attempt';
import { disableTwoFactor, regenerateRecoveryCodes } from '../auth-service';
import { classifyTwoFactorCode } from '../two-factor-code';
import { authAccess, securityErrorText } from './access';

type Kind = 'disable' | 'regen';

/** The person shows who they are before the second factor changes: by a code, or by their password. */
export function useTwoFactorProof(kind: Kind, onDone: (codes?: string[]) => void) {
  const [usePassword, setUsePassword] = useState(false);
  const [value, setValue] = useState('');
  const { busy, error, setError, attempt } = useAttempt(securityErrorText);

  const submit = () => {
    const access = authAccess();
    if (!access || !value) return;
    if (!usePassword && !classifyTwoFactorCode(value)) return setError(translate('tfa.format'));
    const { apiBase, token } = access;
    const proof = usePassword ? { password: value } : { code: value };
    attempt(async () => {
      if (kind === 'regen') {
        const { recoveryCodes } = await regenerateRecoveryCodes(apiBase, token, proof);
        return onDone(recoveryCodes ?? []);
      }
      await disableTwoFactor(apiBase, token, proof, currentLang());
      showToast({ tone: 'ok', title: translate('security.disabledToast') });
      onDone();
    });
  };
  return {
    usePassword,
    value,
    setValue,
    busy,
    error,
    submit,
    toggle: () => {
      setUsePassword(!usePassword);
      setValue('');
      setError('');
    },
  };
}

interface ProofFieldProps {
  usePassword: boolean;
  value: string;
  setValue: (value: string) => void;
  /** Where no form around it hears Enter. */
  onEnter?: () => void;
}

export const ProofField = ({ usePassword, value, setValue, onEnter }: ProofFieldProps) => (
  <TextField
    // Made anew, so that what the browser remembers of one doesn't get into the other.
    key={String(usePassword)}
    label={translate(usePassword ? 'security.proofPassword' : 'security.proofCode')}
    type={usePassword ? 'password' : 'text'}
    autoComplete={usePassword ? 'current-password' : 'one-time-code'}
    autoFocus
    value={value}
    onChange={(event) => setValue(event.target.value)}
    onKeyDown={(event) => event.key === 'Enter' && onEnter?.()}
  />
);
