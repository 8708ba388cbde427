/*
 * Draws the mark of an organisation: its logo if there is one, or else the initials of its name on
 * a colour derived from its id. Without an id, the mark is round and gets no colour here.
 */
import { initialsOf } from './initials';
import './avatars.css';

// Never reorder these: an organisation must have the same colour on every computer.
const ORG_COLORS = [
  '#2d3a8c',
  '#b4532a',
  '#127a5b',
  '#6b3fa0',
  '#9a3354',
  '#2f6a8f',
  '#7a5c12',
  '#3c4a5c',
] as const;

export function orgColor(id: string): string {
  let hash = 0;
  // `>>> 0` keeps the hash an unsigned 32-bit number, so the remainder is never negative. "ab"
  // gives 97 * 31 + 98 = 3105, and 3105 % 8 = 1 picks the second colour.
  for (let i = 0; i < id.length; i++) hash = (Math.imul(hash, 31) + id.charCodeAt(i)) >>> 0;
  return ORG_COLORS[hash % ORG_COLORS.length] as string;
}

interface OrgMarkProps {
  /** Missing for the personal context. */
  id?: string | null;
  name: string;
  logo?: string | null;
  size?: number;
}

export function OrgMark({ id, name, logo, size = 24 }: OrgMarkProps) {
  const frame = {
    width: size,
    height: size,
    borderRadius: id ? Math.round(size * 0.28) : '50%',
    fontSize: size >= 22 ? 10 : 9,
  };
  if (logo) return <img className="org-mark" style={frame} src={logo} alt="" draggable={false} />;
  return (
    <span
      className="org-mark"
      style={id ? { ...frame, background: orgColor(id) } : frame}
      data-personal={id ? undefined : true}
      aria-hidden
    >
      {initialsOf(name)}
    </span>
  );
}
