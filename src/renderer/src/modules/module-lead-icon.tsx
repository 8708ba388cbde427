import { ModuleIcon } from '@/ui/module-icon';
import './modules.css';

interface ModuleLeadIconProps {
  module: { module_name: string; display_name: string; icon?: string | null };
  size?: number;
  /** The width and height of the tile around the icon, in pixels. */
  box?: number;
}

/** A module's logo, or the first letter of its name. Screen readers skip it, because the name is beside it. */
export const ModuleLeadIcon = ({ module, size = 20, box = size }: ModuleLeadIconProps) => (
  <span className="mod-lead" aria-hidden>
    <ModuleIcon
      name={module.module_name}
      icon={module.icon}
      size={size}
      box={box}
      fallback={
        <span className="mod-tile-letter" style={{ width: box, height: box, fontSize: Math.round(box / 2) }}>
          {module.display_name.charAt(0).toUpperCase()}
        </span>
      }
    />
  </span>
);
