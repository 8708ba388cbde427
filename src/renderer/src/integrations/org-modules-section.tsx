/*
 * Shows the modules of the current organisation with a switch for those who may manage them. A
 * click on a row leads to `change`, directly or by way of the confirmation dialog. `change` sends
 * the request, fetches the module's record again and puts it into the loaded list, from which the
 * rows are drawn. Other views hear of it through `notifyModulesChanged`. The privacy guard
 * provides its own dialog, which has to be rendered here so that its questions can appear.
 */
import { Button } from 'bolm-ui/button';
import { SearchField } from 'bolm-ui/search-field';
import { showToast } from 'bolm-ui/toast';
import { useRef, useState } from 'react';
import type { ModuleRecord } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { useOrgModuleRights } from '@/modules/org-module-rights';
import { useBolmModules } from '@/modules/use-modules';
import { usePrivacyNoticeGuard } from '@/modules/use-privacy-notice';
import { getApi, useStore } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { ErrorBanner } from '@/ui/error-banner';
import { leaveSettings } from '@/ui/leave-settings';
import { joinNames, moduleMatches } from '@/ui/module-status';
import { SectionError } from '@/ui/section-states';
import { SettingsCard, SettingsEmpty, SettingsPageHead } from '@/ui/settings-rows';
import { SectionSkeleton } from '@/ui/skeletons';
import { toastFailure } from '@/ui/use-request';
import { notifyModulesChanged, openModulesTab } from '@/ui/window-events';
import './texts';
import './org-modules.css';
import { ModuleLine } from './org-module-line';

/**
 * With 8 visible modules the search field appears, with 7 it doesn't.
 */
const MODULE_SEARCH_MIN = 8;

const byName = (a: ModuleRecord, b: ModuleRecord) => a.display_name.localeCompare(b.display_name);

/** The settings page with the modules that an organisation allows its members. */
export function OrgModulesSection() {
  const orgId = useStore((state) => state.contextOrgId);
  // Because of the `key`, a question that is still open disappears when the person switches to another organisation.
  return <OrgModules key={orgId} />;
}

/**
 * All state below belongs to one organisation, because the `key` set by the parent mounts this
 * component anew for each id.
 */
function OrgModules() {
  const { orgId, orgName: org, canManage } = useOrgModuleRights();
  const { data, err, reload, replace } = useBolmModules();
  const consent = usePrivacyNoticeGuard();
  const [search, setSearch] = useState('');
  // The `module_name` of the module whose request started last. Only that module's row has its
  // switch disabled, the others stay usable.
  const [busy, setBusy] = useState<string | null>(null);
  // The module whose switch-off waits for confirmation. `change` compares this object by identity,
  // which works even after `replace` has put a newer record into the list, because the dialog
  // still passes the old object.
  const [ending, setEnding] = useState<ModuleRecord | null>(null);

  // Switches a module on or off for the organisation. Failures of the requests end in a toast and
  // aren't thrown, so callers don't have to catch them.
  const change = async (module: ModuleRecord, on: boolean) => {
    const api = getApi();
    if (!orgId || !api) return;
    const { module_name: name, display_name } = module;
    setBusy(name);
    try {
      // Only activation goes through the privacy guard, which hands over the hash that is sent
      // along. Deactivation maps its answer to `true`, so that both branches can share the check
      // of `done`. A falsy result from the guard skips the toast and the refresh, but `busy` is
      // still cleared below.
      const done = on
        ? await consent.guard(module, { ctx: 'org', mode: 'activate', org }, (hash) =>
            api.activateOrgModule(orgId, name, hash),
          )
        : await api.deactivateOrgModule(orgId, name).then(() => true);
      if (done) {
        // The record is read from the service instead of flipping `org_active` here, so other
        // fields that changed with it are up to date too.
        replace(await api.getBolmModule(name));
        const text = on ? 'modmgr.activatedToast' : 'modmgr.deactivatedToast';
        showToast({ title: translate(text, { name: display_name }) });
        notifyModulesChanged();
      }
    } catch (failure) {
      toastFailure({ text: display_name }, failure);
      // The change may have succeeded although its response got lost.
      notifyModulesChanged();
    }
    // Clears only its own entry. If A is switched and then B before A has finished, `busy` is B,
    // and the end of A must not enable B's switch again.
    setBusy((now) => (now === name ? null : now));
    // The dialog may ask about another module by now.
    setEnding((now) => (now === module ? null : now));
  };

  // A retired module keeps its row after it was switched off. Otherwise, a second click would hit the next module.
  const wereActive = useRef(new Set<string>());
  // Has to run before the filter below reads the set. Adding a name twice changes nothing, so
  // repeated renders do no harm. Names aren't removed until the component is mounted anew.
  for (const module of data ?? []) if (module.org_active) wereActive.current.add(module.module_name);
  // `filter` returns a new array, so `sort` doesn't reorder the loaded data in place.
  const visible = (data ?? [])
    .filter((module) => !module.retired || wereActive.current.has(module.module_name))
    .sort(byName);
  // Counts the visible modules and not the hits. Otherwise, a search that narrows 8 modules down
  // to 1 would remove the field while the person types.
  const hasSearch = visible.length >= MODULE_SEARCH_MIN;
  // Without the field, an earlier search text is ignored. It would otherwise keep hiding rows with
  // no field left to change it.
  const query = hasSearch ? search.trim() : '';
  const found = query ? visible.filter((module) => moduleMatches(module, query)) : visible;

  const content = () => {
    if (!data) {
      // Neither data nor an error means that the first load is still running.
      if (!err) return <SectionSkeleton />;
      return (
        <SectionError
          error={err}
          title={translate('modmgr.loadFailed')}
          unavailableTitle={translate('modmgr.unavailable')}
          onRetry={reload}
        />
      );
    }
    if (visible.length === 0) {
      return (
        <SettingsCard>
          <SettingsEmpty>{translate('modmgr.empty')}</SettingsEmpty>
        </SettingsCard>
      );
    }
    // An error at this point comes with data that is still there, so the list stays usable below a
    // banner instead of giving way to the full error view.
    return (
      <>
        {err && <ErrorBanner onRetry={reload}>{err}</ErrorBanner>}
        <div className="org-modules-bar">
          <span>
            {translate('arm.set.count', {
              n: visible.filter((module) => module.org_active).length,
              total: visible.length,
            })}
          </span>
          {hasSearch && (
            <SearchField value={search} placeholder={translate('arm.search')} onChange={setSearch} />
          )}
        </div>
        {found.length > 0 ? (
          <SettingsCard>
            {found.map((module) => (
              <ModuleLine
                key={module.module_name}
                module={module}
                org={org}
                canManage={canManage}
                busy={busy === module.module_name}
                onSwitch={(on) => {
                  // Switching off a module that agents use asks first, and the dialog then calls
                  // `change`. Switching on, or switching off an unused module, starts at once.
                  if (!on && module.agents.length > 0) setEnding(module);
                  else void change(module, on);
                }}
                onConsent={() =>
                  consent.confirm(
                    module,
                    'org',
                    (accepted) => {
                      // If the callback gets a record, that replaces the old one without a
                      // request. Without one, the whole list is loaded again.
                      if (accepted) replace(accepted);
                      else reload();
                      notifyModulesChanged();
                    },
                    org,
                  )
                }
              />
            ))}
          </SettingsCard>
        ) : (
          <SettingsCard>
            <SettingsEmpty action={translate('arm.clearSearch')} onAction={() => setSearch('')}>
              {translate('arm.noHit', { q: query })}
            </SettingsEmpty>
          </SettingsCard>
        )}
      </>
    );
  };

  return (
    <>
      <SettingsPageHead
        title={translate('settings.modules')}
        sub={translate(canManage ? 'arm.set.introAdmin' : 'arm.set.introMember', { org })}
        end={
          <Button
            size="sm"
            variant="ghost"
            iconEnd="arrowRight"
            onClick={() => leaveSettings(() => openModulesTab('org'))}
          >
            {translate('arm.set.toArea')}
          </Button>
        }
      />
      {content()}
      {ending && (
        <ConfirmDialog
          mark="power"
          title={translate('modmgr.deactivateTitle', { name: ending.display_name })}
          confirm={translate('modmgr.deactivate')}
          onConfirm={() => change(ending, false)}
          onClose={() => setEnding(null)}
        >
          {translate('modmgr.deactivateText')}{' '}
          {translate('modmgr.deactivateUsed', { names: joinNames(ending.agents) })}
        </ConfirmDialog>
      )}
      {consent.dialog}
    </>
  );
}
