/*
 * Draws a connected module as one button with icon, name and status mark. A working module gets
 * just a mark without text, while its status in words and its agents still reach screen readers
 * through the label. The agents also appear in the tooltip.
 */
import { Tooltip } from 'bolm-ui/tooltip';
import type { ModuleRecord } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { ModuleLeadIcon } from '@/modules/module-lead-icon';
import { joinNames, moduleConnectionPill, StatusPill } from '@/ui/module-status';

interface ModuleTileProps {
  module: ModuleRecord;
  checking: boolean;
  /**
   * True while the side panel shows this module.
   */
  current: boolean;
  onOpen: () => void;
}

/** A connected module. The tile spells out its status only if something is wrong. */
export function ModuleTile({ module, checking, current, onOpen }: ModuleTileProps) {
  const pill = moduleConnectionPill(module, checking);
  // No pill at all counts as working, so a tile without one still gets the 'ok' mark.
  const works = !pill || pill.tone === 'ok';
  const usedBy = module.agents.length ? translate('modmgr.usedBy', { names: joinNames(module.agents) }) : '';
  // For a module X with the pill text 'Failed' and no agents this gives 'X: Failed'. With agents,
  // their sentence follows after a full stop.
  const label = [`${module.display_name}: ${pill?.text ?? ''}`, usedBy].filter(Boolean).join('. ');
  return (
    <Tooltip label={usedBy}>
      <button
        type="button"
        data-row
        className="arm-tile"
        aria-label={label}
        aria-current={current || undefined}
        onClick={onOpen}
      >
        <ModuleLeadIcon module={module} />
        <span className="arm-tile-text">
          <span className="arm-tile-name">{module.display_name}</span>
          {!works && <StatusPill s={pill} />}
        </span>
        {works && <StatusPill s={{ tone: 'ok', text: '' }} />}
      </button>
    </Tooltip>
  );
}
