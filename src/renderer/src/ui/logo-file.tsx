import { type ReactNode, useRef, useState } from 'react';
import { errorText } from './errors';
import { LOGO_FILE_TYPES, resizeLogo } from './org-logo';

interface LogoFile {
  /** Opens the system's picker. */
  choose: () => void;
  error: string;
  /** The unseen field behind it, to be drawn anywhere. */
  field: ReactNode;
}

/** Lets the person pick a picture file and hands on the logo made of it. */
export function useLogoFile(onPick: (logo: string) => void): LogoFile {
  const picker = useRef<HTMLInputElement>(null);
  const [error, setError] = useState('');

  const pick = async (input: HTMLInputElement) => {
    const file = input.files?.[0];
    // Emptied, so that the same file can be picked again.
    input.value = '';
    if (!file) return;
    setError('');
    try {
      onPick(await resizeLogo(file));
    } catch (failure) {
      setError(errorText(failure));
    }
  };

  return {
    choose: () => picker.current?.click(),
    error,
    field: (
      <input
        ref={picker}
        type="file"
        hidden
        accept={LOGO_FILE_TYPES}
        onChange={(event) => void pick(event.currentTarget)}
      />
    ),
  };
}
