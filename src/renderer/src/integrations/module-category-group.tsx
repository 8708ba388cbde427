/*
 * Renders one category as a header button with the number of its modules and, while open, the
 * modules below it through the `children` function. The open state belongs to the caller, who
 * changes it in `onToggle`.
 */
import { Icon } from 'bolm-ui/icon';
import { type ReactNode, useId } from 'react';
import type { ModuleRecord } from '@/lib/records/modules';
import { categoryIcon, categoryLabel } from '@/ui/module-status';

/**
 * How many names the closed header shows. With five modules it lists the first three and an
 * ellipsis, with exactly three there is no ellipsis.
 */
const PREVIEWED = 3;

interface ModuleCategoryGroupProps {
  category: string;
  modules: ModuleRecord[];
  open: boolean;
  onToggle: () => void;
  children: (module: ModuleRecord) => ReactNode;
}

/** A collapsible group with the modules of one category. */
export function ModuleCategoryGroup(props: ModuleCategoryGroupProps) {
  const { category, modules, open, onToggle, children } = props;
  // Ties the button to the list. It is referenced only while open, since the list isn't rendered
  // otherwise.
  const id = useId();
  const names = modules.slice(0, PREVIEWED).map((module) => module.display_name);
  return (
    <div className="arm-group">
      <button
        type="button"
        data-row
        className="arm-group-head"
        aria-expanded={open}
        aria-controls={open ? id : undefined}
        onClick={onToggle}
      >
        <Icon name={categoryIcon(category)} size={16} />
        <b>{categoryLabel(category)}</b>
        <span className="ar-count">{modules.length}</span>
        {!open && (
          <span className="arm-group-names">
            {names.join(', ')}
            {modules.length > PREVIEWED && ' …'}
          </span>
        )}
        <Icon name="chevronDown" size={14} className="arm-chevron" />
      </button>
      {open && <div id={id}>{modules.map(children)}</div>}
    </div>
  );
}
