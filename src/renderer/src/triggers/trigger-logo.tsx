/*
 * Chooses the picture for a trigger: the icon of its module, or a system icon if it has none. Mail
 * counts as having no module here, so it gets the plain mail icon.
 */
import { Icon, type IconName } from 'bolm-ui/icon';
import { moduleCategoryIcon } from 'bolm-ui/icon-names';
import { useStore } from '@/store/state';
import { ModuleIcon } from '@/ui/module-icon';
import type { Trigger } from './trigger';
import './trigger-logo.css';

const SystemLogo = ({ icon }: { icon: IconName }) => (
  <span className="d1-ev-logo d1-ev-logo--sys">
    <Icon name={icon} size={14} />
  </span>
);

/**
 * The reminder check comes first, so a reminder shows the bell whatever its module or source.
 */
function ownIcon({ kind, module_name, source }: Trigger): IconName {
  if (kind === 'reminder') return 'bell';
  return module_name === 'mail' || source === 'mail' ? 'mail' : 'clock';
}

/** Shows the logo of the trigger's module, or an icon for mails, reminders and schedules. */
export function TriggerLogo({ trigger }: { trigger: Trigger }) {
  const module = trigger.module_name === 'mail' ? undefined : trigger.module_name;
  // The hook has to run before the early return below, because React needs the same hooks in each
  // render.
  const category = useStore((state) => (module ? state.moduleIcons[module]?.category : undefined));
  if (!module) return <SystemLogo icon={ownIcon(trigger)} />;
  // Names that start with `mcp:` get no fallback from here; others get the icon of their category,
  // or a plug.
  const fallback = module.startsWith('mcp:') ? undefined : (
    <SystemLogo icon={moduleCategoryIcon(category) ?? 'plug'} />
  );
  return (
    <span className="d1-ev-logo">
      <ModuleIcon name={module} size={16} box={18} fallback={fallback} />
    </span>
  );
}
