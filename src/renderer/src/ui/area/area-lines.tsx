/*
 * Provides small stateless pieces for the content of work areas, such as section heads, empty
 * lines and lists of facts. Importing them also loads the style sheets of the areas.
 */
import type { ReactNode } from 'react';
import { ModuleIcon } from '../module-icon';
import './area.css';
import './area-rows.css';
import './area-layers.css';

export const AreaSectionHead = ({
  children,
  n,
  end,
}: {
  children: ReactNode;
  /**
   * 0 is shown as well; only a missing number hides the count.
   */
  n?: number;
  end?: ReactNode;
}) => (
  <div className="ar-sec">
    <h2>{children}</h2>
    {n !== undefined && <span className="ar-count">{n}</span>}
    {end && <div className="ar-sec-end">{end}</div>}
  </div>
);

interface AreaEmptyLineProps {
  children: ReactNode;
  /**
   * The button's text. Without it, no button appears, even if `onAction` is given.
   */
  action?: string;
  onAction?: () => void;
}

export const AreaEmptyLine = ({ children, action, onAction }: AreaEmptyLineProps) => (
  <p className="ar-empty-line">
    {children}
    {action && (
      <>
        {' '}
        <button type="button" className="ar-inline" onClick={onAction}>
          {action}
        </button>
      </>
    )}
  </p>
);

interface AreaLogoProps {
  name: string | null | undefined;
  icon?: string | null;
  /**
   * Sets the outer element, the icon and its box alike, so the icon fills the logo.
   */
  size?: number;
  fallback?: ReactNode;
}

export const AreaLogo = ({ size = 20, ...rest }: AreaLogoProps) => (
  <span className="ar-logo" style={{ width: size, height: size }}>
    <ModuleIcon {...rest} size={size} box={size} />
  </span>
);

/**
 * Rows have no id and a term can be any node, so the index is the key. If rows change their order,
 * React reuses the elements by position, and state inside a value may end up in another row.
 */
export const FactList = ({ rows }: { rows: readonly (readonly [term: ReactNode, value: ReactNode])[] }) => (
  <dl className="ar-facts">
    {rows.map(([term, value], i) => (
      <FactRow key={i} term={term}>
        {value}
      </FactRow>
    ))}
  </dl>
);

const FactRow = ({ term, children }: { term: ReactNode; children: ReactNode }) => (
  <div>
    <dt>{term}</dt>
    <dd>{children}</dd>
  </div>
);
