/*
 * Holds the shared building blocks of the account views: buttons, messages, headings, separators
 * and a handler for external links. The components keep no state; the caller passes in what is
 * busy, disabled or faulty. `AuthBackButton` builds on `AuthButton`, and `AuthHeading` includes a
 * back button when it gets `back`.
 */
import { cx } from 'bolm-ui/cx';
import { Icon, type IconProps } from 'bolm-ui/icon';
import type { ComponentProps, MouseEvent, ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';
import { getBridge } from '@/store/state';

type IconName = IconProps['name'];

/**
 * Hidden from screen readers, so the element around it has to convey the waiting, by `aria-busy`
 * or `role="status"`.
 */
function AuthSpinner({ size = 16 }: { size?: number }) {
  return (
    <svg className="ob-spin" width={size} height={size} viewBox="0 0 16 16" aria-hidden="true">
      <g fill="none" stroke="currentColor" strokeWidth="1.75" strokeLinecap="round">
        <circle cx="8" cy="8" r="6.25" opacity="0.22" />
        <path d="M8 1.75A6.25 6.25 0 0 1 14.25 8" />
      </g>
    </svg>
  );
}

interface PrimaryAuthButtonProps {
  /** Shows a spinner instead of the label. The button keeps its size and the focus. */
  busy?: boolean;
  /**
   * Independent of `busy`: a busy button still reacts to clicks, so a caller that must not run
   * twice has to check for that itself.
   */
  disabled?: boolean;
  onClick?: () => void;
  type?: 'submit' | 'button';
  children: ReactNode;
}

/**
 * The default type is 'submit', so inside a form it triggers the form's `onSubmit` and needs no
 * `onClick`.
 */
export function PrimaryAuthButton({
  busy,
  disabled,
  onClick,
  type = 'submit',
  children,
}: PrimaryAuthButtonProps) {
  return (
    <button
      type={type}
      className="bw-btn ob-btn ob-btn--primary ob-primary"
      data-variant="primary"
      data-busy={busy || undefined}
      aria-busy={busy || undefined}
      disabled={disabled}
      onClick={onClick}
    >
      <span>{children}</span>
      {busy && <AuthSpinner />}
    </button>
  );
}

interface AuthButtonProps extends ComponentProps<'button'> {
  v?: 'secondary' | 'ghost';
  size?: 'sm';
  icon?: IconName;
  wide?: boolean;
}

/**
 * `type` stands before the spread, so a caller can make this a submit button. `className` is taken
 * out of `rest` and merged, since it would otherwise be replaced by the one built here.
 */
export function AuthButton({
  v = 'secondary',
  size,
  icon,
  wide,
  className,
  children,
  ...rest
}: AuthButtonProps) {
  return (
    <button
      type="button"
      {...rest}
      className={cx(
        'bw-btn ob-btn',
        `ob-btn--${v}`,
        size && `ob-btn--${size}`,
        wide && 'ob-secondary',
        className,
      )}
      data-variant={v}
      data-size={size}
    >
      {icon && <Icon name={icon} size={size ? 14 : 16} />}
      {children}
    </button>
  );
}

interface AuthMessageProps {
  tone?: 'err';
  icon?: IconName;
  id?: string;
  children: ReactNode;
}

/**
 * Only an error gets the role 'alert' and is announced at once; without a tone, the text is an
 * ordinary paragraph.
 */
export function AuthMessage({ tone, icon, id, children }: AuthMessageProps) {
  return (
    <p className="ob-msg" id={id} data-tone={tone} role={tone && 'alert'}>
      {icon && <Icon name={icon} size={12} />}
      <span>{children}</span>
    </p>
  );
}

interface BackProps {
  label: string;
  onClick: () => void;
  disabled?: boolean;
}

export function AuthBackButton({ label, ...rest }: BackProps) {
  return (
    <AuthButton v="ghost" size="sm" icon="chevronLeft" className="back" {...rest}>
      {label}
    </AuthButton>
  );
}

export function AuthIconRing({ icon, still }: { icon: IconName; still?: boolean }) {
  return (
    <div className="ob-ring" data-still={still || undefined}>
      <Icon name={icon} size={24} />
    </div>
  );
}

/** Keeps "E-Mail" on one line. Browsers would otherwise break it after the hyphen. */
const unbroken = (title: string) =>
  title.split(/(E-Mail)/).map((part, i) => (i % 2 ? <span key={i}>{part}</span> : part));

interface AuthHeadingProps {
  title: string;
  sub?: ReactNode;
  back?: BackProps;
  id?: string;
}

/**
 * `unbroken` splits the title with a capture group, which keeps the matches at the odd indexes:
 * 'Deine E-Mail prüfen' becomes 'Deine ', 'E-Mail' and ' prüfen', and index 1 gets the span.
 */
export function AuthHeading({ title, sub, back, id }: AuthHeadingProps) {
  return (
    <header className="ob-head">
      {back && <AuthBackButton {...back} />}
      <h1 className="ob-h" id={id}>
        {unbroken(title)}
      </h1>
      {sub && <p className="ob-lead">{sub}</p>}
    </header>
  );
}

/**
 * The space after `lead` is part of the string, because JSX drops the line break before the
 * button.
 */
export function AuthSwitchLine({ lead, label, ...rest }: BackProps & { lead?: string }) {
  return (
    <p className="ob-switch">
      {lead && `${lead} `}
      <button type="button" className="ob-link" {...rest}>
        {label}
      </button>
    </p>
  );
}

export function AuthOrSeparator() {
  return (
    // biome-ignore lint/a11y/useSemanticElements: an <hr> can't contain the word between its lines
    <div className="ob-or" role="separator">
      {translate('login.or')}
    </div>
  );
}

/**
 * The role 'status' lets screen readers announce the text without interrupting.
 */
export function AuthWaitLine({ children }: { children: ReactNode }) {
  return (
    <p className="ob-wait ob-msg" role="status">
      <AuthSpinner size={14} />
      <span>{children}</span>
    </p>
  );
}

/** Opens a link inside a label in the browser, without activating the label. */
export const externalLinkHandler = (url: string) => (event: MouseEvent) => {
  // Prevents the link from navigating the app's own window.
  event.preventDefault();
  event.stopPropagation();
  const bridge = getBridge();
  // Without a bridge, a new tab is opened, and 'noopener' keeps that page from reaching this
  // window.
  if (bridge) void bridge.openExternal(url);
  else window.open(url, '_blank', 'noopener');
};
