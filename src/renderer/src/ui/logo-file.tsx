import { type ReactNode, useRef, useState } from 'react';
import { errorText } from './errors';
import { LOGO_FILE_TYPES, resizeLogo } from './org-logo';

interface LogoFile {
  /** Opens the system's file dialog. */
  choose: () => void;
  error: string;
  /** The hidden file input, which must be rendered somewhere in the view. */
  field: ReactNode;
}

/** Lets the person choose a picture file, and passes the logo made from it to `onPick`. */
export function useLogoFile(onPick: (logo: string) => void): LogoFile {
  const picker = useRef<HTMLInputElement>(null);
  const [error, setError] = useState('');

  const pick = async (input: HTMLInputElement) => {
    const file = input.files?.[0];
    // Cleared, so that the same file can be chosen again.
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
