/*
 * Lets the person upload, replace or remove a logo. The tile and the button beside it open the
 * same file dialog through `useLogoFile`, which hands the finished logo to `onChange` or gives an
 * error to show below. The component keeps no logo itself: the picture changes only when the
 * parent passes a new `value`.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { translate } from '@/lib/texts/translate';
import { ErrorHint } from './error-banner';
import { initialsOf } from './initials';
import { useLogoFile } from './logo-file';
import './avatars.css';

interface LogoPickerProps {
  name: string;
  value: string | null;
  /**
   * Receives null when the person removes the logo.
   */
  onChange: (logo: string | null) => void;
  disabled?: boolean;
  /**
   * The side of the tile in pixels. Initials and icon scale with it: 72 gives a font size of 23
   * and an icon of 30.
   */
  size?: number;
  /** Shows only the picture, without the buttons beside it. */
  compact?: boolean;
}

export function LogoPicker({ name, value, onChange, disabled, size = 72, compact }: LogoPickerProps) {
  // `field` has to be in the output below, because `choose` only clicks that hidden input.
  const { choose, error, field } = useLogoFile(onChange);
  // A blank name has to stay empty here. `initialsOf` would return a dot for it, and the `users`
  // icon would never appear.
  const initials = name.trim() && initialsOf(name.trim());
  const action = translate(value ? 'orgNew.logoChange' : 'orgNew.logoUpload');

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
      {field}
      <ErrorHint>{error}</ErrorHint>
    </div>
  );
}
