/*
 * Lays out the modules tab: a bar for failing modules, the connected ones as tiles, the others as
 * rows or category groups, and a line about those not allowed. The sections arrive sorted and
 * filtered, and a search switches to a plainer layout without limits, groups or notices. Opening a
 * module just writes to the store, and the value read back from there marks the current tile or
 * row. Which lists are unfolded is kept by the parent, so each change goes up through setUnfolded.
 */
import { Button } from 'bolm-ui/button';
import { showToast } from 'bolm-ui/toast';
import { type ReactNode, useRef } from 'react';
import type { ModuleRecord } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { ModuleLeadIcon } from '@/modules/module-lead-icon';
import type { useBolmModules } from '@/modules/use-modules';
import { openAreaPanel } from '@/store/panels';
import { useStore } from '@/store/state';
import { AreaEmptyLine, AreaSectionHead } from '@/ui/area/area-lines';
import { AreaRow } from '@/ui/area/area-row';
import { AreaEmptyState, AreaErrorBar } from '@/ui/area/area-states';
import {
  moduleAction,
  moduleActionLabel,
  moduleConnectionPill,
  moduleUsedByText,
  StatusPill,
} from '@/ui/module-status';
import { useRowFocus } from '@/ui/row-focus';
import { useIsMounted } from '@/ui/use-is-mounted';
import { ModuleCategoryGroup } from './module-category-group';
import { BrokenBanner, LockedLine } from './module-notices';
import {
  CONNECTED_TILES_SHOWN,
  categoryGroups,
  DISCOVER_ROWS_SHOWN,
  type moduleSections,
} from './module-sections';
import { ModuleTile } from './module-tile';

/**
 * Describes what the person has expanded. Categories missing from openGroups are closed.
 */
export interface Unfolded {
  openGroups: readonly string[];
  allTiles: boolean;
  allRows: boolean;
}

interface ModulesListProps {
  sections: ReturnType<typeof moduleSections>;
  modules: ReturnType<typeof useBolmModules>;
  unfolded: Unfolded;
  setUnfolded: (now: Unfolded) => void;
  onConnect: (module: ModuleRecord) => void;
  onClearSearch: () => void;
  /** Offered when the search finds no module. */
  connectMcp: { label: string; onClick: () => void };
}

/** A list that is a single Tab stop. Keys move the focus between the modules in it. */
function RowList({ className, children }: { className?: string; children: ReactNode }) {
  // The focus hook needs the container to find the buttons in it. Key presses bubble up from the
  // focused button, so one handler on the container serves the whole list.
  const list = useRef<HTMLDivElement>(null);
  const moveFocus = useRowFocus(list);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: moves the focus among its buttons
    <div ref={list} className={className} onKeyDown={moveFocus}>
      {children}
    </div>
  );
}

interface ShowAllProps {
  /**
   * The full number of entries, and not the number currently shown.
   */
  n: number;
  limit: number;
  open: boolean;
  onToggle: () => void;
}

/**
 * With a limit of 12, twelve modules get no button; thirteen get one, which offers to show all 13.
 */
const ShowAll = ({ n, limit, open, onToggle }: ShowAllProps) =>
  n > limit ? (
    <Button size="sm" variant="ghost" className="arm-more" aria-expanded={open} onClick={onToggle}>
      {open ? translate('arm.showLess') : translate('arm.showAll', { n })}
    </Button>
  ) : null;

/**
 * Passes the module_name and not the display name, because isCurrent below compares by it.
 */
const openModulePanel = (module: ModuleRecord) => openAreaPanel('modules', module.module_name);

export function ModulesList(props: ModulesListProps) {
  const { sections, modules, unfolded, setUnfolded, onConnect, onClearSearch, connectMcp } = props;
  const { query, connected, notAllowed, broken, foundConnected, foundDiscover, foundNotAllowed } = sections;
  // `checking` holds the names of the modules being tested. It drives the pills of tiles and rows
  // and blocks the button that checks them all.
  const { checking, check, err, reload } = modules;
  const stillHere = useIsMounted();
  // When a list is expanded or a search is on, the slices below get undefined as their end and
  // return everything. Otherwise they stop at 12 tiles and 8 rows.
  const { openGroups, allTiles, allRows } = unfolded;
  // setUnfolded replaces the whole object, so the fields that don't change are copied over.
  // Without that, opening a category would lose the state of the tiles.
  const unfold = (change: Partial<Unfolded>) => setUnfolded({ ...unfolded, ...change });
  const panel = useStore((state) => state.areaPanel);
  // The store keeps the open panel as one string of area and name, such as 'modules:ant'.
  const isCurrent = (module: ModuleRecord) => panel === `modules:${module.module_name}`;

  // Modules that aren't allowed count as hits too, so this page appears only if all three lists
  // are empty. It replaces everything else, including the reload error.
  if (query && foundConnected.length + foundDiscover.length + foundNotAllowed.length === 0) {
    return (
      <AreaEmptyState
        mood="waiting"
        title={translate('empty.nohit')}
        text={translate('arm.noHit', { q: query })}
        primary={connectMcp}
        secondary={{ label: translate('arm.clearSearch'), onClick: onClearSearch }}
      />
    );
  }

  // Used in two ways: mapped directly over the flat list, and handed to ModuleCategoryGroup as its
  // child function, so that both layouts have the same rows.
  const row = (module: ModuleRecord) => {
    // If there is no action, the row ends with the pill alone. Reconnecting gets the primary
    // button because it repairs something, and its label includes the module's name, since several
    // rows can have the same button text.
    const action = moduleAction(module);
    return (
      <AreaRow
        key={module.module_name}
        tight
        lead={<ModuleLeadIcon module={module} size={22} />}
        title={module.display_name}
        label={module.display_name}
        sub={moduleUsedByText(module)}
        current={isCurrent(module)}
        onOpen={() => openModulePanel(module)}
        end={
          module.status === 'not_activated' ? (
            translate('arm.notAllowed')
          ) : (
            <>
              <StatusPill s={moduleConnectionPill(module, checking.has(module.module_name))} />
              {action && (
                <Button
                  size="sm"
                  variant={action === 'reconnect' ? 'primary' : 'secondary'}
                  aria-label={`${moduleActionLabel(action)}: ${module.display_name}`}
                  onClick={() => onConnect(module)}
                >
                  {moduleActionLabel(action)}
                </Button>
              )}
            </>
          )
        }
      />
    );
  };

  // The section goes by status and also takes in 'error', so the connected flag is tested
  // separately. With none left, the button for checking them all isn't offered.
  const testable = connected.filter((module) => module.connected);
  const checkAll = async () => {
    // The checks run side by side. Promise.all returns the results in the order of `testable`,
    // whatever finishes first, and the filter below relies on that to match them by index.
    const results = await Promise.all(testable.map(({ module_name }) => check(module_name, true)));
    // An empty result means that there is no outcome for this module, so it is named in the
    // message.
    const untested = testable.filter((_, index) => !results[index]);
    // The person may have left the view while the checks were running, and then the message is
    // dropped.
    if (untested.length === 0 || !stillHere()) return;
    const description = untested.map((module) => module.display_name).join(', ');
    showToast({ tone: 'error', title: translate('arm.untested'), description });
  };
  // A search turns the groups off, so that hits don't hide inside closed categories. Null also
  // comes back for lists too short or too uniform to group.
  const groups = query ? null : categoryGroups(foundDiscover);
  // foundNotAllowed is empty unless there is a search, and groups exist only without one. The
  // grouped layout can therefore leave it out, and the count in the heading is still right.
  const discovered = [...foundDiscover, ...foundNotAllowed];

  return (
    <>
      {err && <AreaErrorBar onAction={reload}>{translate('arm.reloadErr')}</AreaErrorBar>}
      {!query && <BrokenBanner broken={broken} onConnect={onConnect} />}

      {(!query || foundConnected.length > 0) && (
        <>
          <AreaSectionHead
            n={foundConnected.length}
            end={
              !query &&
              testable.length > 0 && (
                <Button
                  size="sm"
                  variant="ghost"
                  disabled={checking.size > 0}
                  onClick={() => void checkAll()}
                >
                  {translate('modmgr.checkAll')}
                </Button>
              )
            }
          >
            {translate('arm.secMine')}
          </AreaSectionHead>
          {foundConnected.length === 0 && <AreaEmptyLine>{translate('arm.noneUsed')}</AreaEmptyLine>}
          <RowList className="arm-tiles">
            {foundConnected.slice(0, query || allTiles ? undefined : CONNECTED_TILES_SHOWN).map((module) => (
              <ModuleTile
                key={module.module_name}
                module={module}
                checking={checking.has(module.module_name)}
                current={isCurrent(module)}
                onOpen={() => openModulePanel(module)}
              />
            ))}
          </RowList>
          {!query && (
            <ShowAll
              n={connected.length}
              limit={CONNECTED_TILES_SHOWN}
              open={allTiles}
              onToggle={() => unfold({ allTiles: !allTiles })}
            />
          )}
        </>
      )}

      {discovered.length > 0 && (
        <>
          <AreaSectionHead n={discovered.length}>{translate('arm.secDiscover')}</AreaSectionHead>
          <RowList>
            {groups
              ? groups.map(({ category, modules: members }) => {
                  // The state stores category names and not positions, so a group stays open when
                  // the order or number of groups changes.
                  const open = openGroups.includes(category);
                  // Builds a new array and leaves the parent's state as it is. Toggling 'mail' in
                  // ['mail', 'code'] gives ['code'], and toggling it again gives ['code', 'mail'];
                  // the order has no effect.
                  const others = openGroups.filter((each) => each !== category);
                  return (
                    <ModuleCategoryGroup
                      key={category}
                      category={category}
                      modules={members}
                      open={open}
                      onToggle={() => unfold({ openGroups: open ? others : [...others, category] })}
                    >
                      {row}
                    </ModuleCategoryGroup>
                  );
                })
              : discovered.slice(0, query || allRows ? undefined : DISCOVER_ROWS_SHOWN).map(row)}
          </RowList>
          {!query && !groups && (
            <ShowAll
              n={discovered.length}
              limit={DISCOVER_ROWS_SHOWN}
              open={allRows}
              onToggle={() => unfold({ allRows: !allRows })}
            />
          )}
        </>
      )}
      {!query && <LockedLine n={notAllowed.length} />}
    </>
  );
}
