/*
 * Draws a provider's letter in its colours, or a mail icon without special colours if the id is
 * missing or unknown.
 */
import { Icon } from 'bolm-ui/icon';
import { PROVIDER_MARKS } from './providers';
import './mail.css';

export function ProviderMark({ id, size = 34 }: { id?: string | null; size?: number }) {
  const known = id && Object.hasOwn(PROVIDER_MARKS, id) ? PROVIDER_MARKS[id] : undefined;
  const { letter, ...colors } = known ?? {};
  // Letter and icon take half the size: 17 for the default of 34.
  const style = { width: size, height: size, fontSize: size / 2, ...colors };
  return (
    <span className="mail-mark" style={style} aria-hidden>
      {letter ?? <Icon name="mail" size={Math.round(size / 2)} />}
    </span>
  );
}
