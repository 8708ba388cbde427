import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { ErrorHint } from './error-banner';
import { errorText } from './errors';
import { initialsOf } from './initials';
import { LOGO_FILE_TYPES, resizeLogo } from './org-logo';
import './avatars.css';

export interface LogoPickerProps {
  name: string;
  value: string | null;
  onChange: (logo: string | null) => void;
  disabled?: boolean;
  size?: number;
  /** Only the picture, without the row of actions. */
  compact?: boolean;
}

export function LogoPicker({ name, value, onChange, disabled, size = 72, compact }: LogoPickerProps) {
  const picker = useRef<HTMLInputElement>(null);
  const [error, setError] = useState('');
  const initials = name.trim() && initialsOf(name.trim());
  const choose = () => picker.current?.click();
  const action = translate(value ? 'orgNew.logoChange' : 'orgNew.logoUpload');

  const pick = async (input: HTMLInputElement) => {
    const file = input.files?.[0];
    // Emptied, so that the same file can be picked again.
    input.value = '';
    if (!file) return;
    setError('');
    try {
      onChange(await resizeLogo(file));
    } catch (failure) {
      setError(errorText(failure));
    }
  };

  return (
    <div className="logo-pick">
      <div className="logo-pick-row">
        <button
          type="button"
          className="logo-pick-tile"
          style={{ width: size, height: size, fontSize: Math.round(size * 0.32) }}
          aria-label={action}
          disabled={disabled}
          onClick={choose}
        >
          {value ? (
            <img key={value.slice(-24)} src={value} alt="" />
          ) : (
            (initials && <span className="logo-pick-initials" data-text={initials} />) || (
              <Icon name="users" size={Math.round(size * 0.42)} />
            )
          )}
          {!disabled && (
            <span className="logo-pick-hover">
              <Icon name="image" size={18} />
            </span>
          )}
        </button>
        {!disabled && !compact && (
          <div className="logo-pick-actions">
            <Button size="sm" onClick={choose}>
              {action}
            </Button>
            {value && (
              <IconButton
                size="sm"
                icon="trash"
                label={translate('orgNew.logoRemove')}
                onClick={() => onChange(null)}
              />
            )}
          </div>
        )}
      </div>
      <input
        ref={picker}
        type="file"
        hidden
        accept={LOGO_FILE_TYPES}
        onChange={(event) => void pick(event.currentTarget)}
      />
      <ErrorHint>{error}</ErrorHint>
    </div>
  );
}
