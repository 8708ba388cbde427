import { TextField } from 'bolm-ui/text-field';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { currentLang, translate } from '@/lib/texts/translate';
import { useAttempt } from '@/ui/use-attempt';
import { disableTwoFactor, regenerateRecoveryCodes } from '../auth-service';
import { classifyTwoFactorCode } from '../two-factor-code';
import { authAccess, securityErrorText } from './access';

type Kind = 'disable' | 'regen';

/**
 * Holds the state of the form in which the person confirms their identity, by a code or password, before the second
 * factor changes.
 */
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
  /** Needed only where no surrounding dialog handles Enter. */
  onEnter?: () => void;
}

export const ProofField = ({ usePassword, value, setValue, onEnter }: ProofFieldProps) => (
  <TextField
    // Separate inputs for password and code, so that the browser doesn't fill one with the value of the other.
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
