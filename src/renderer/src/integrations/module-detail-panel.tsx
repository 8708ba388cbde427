/*
 * Shows one module in the side panel and runs the actions offered there. ModuleDetailPanel loads
 * the record by name and draws a placeholder or a retryable error as long as it has none; after
 * that LoadedPanel takes over. Testing and disconnecting go through one shared runner, which
 * stores the returned record with setModule, so that the panel redraws from it, and then tells the
 * rest of the window that modules changed. Connecting and the settings dialog are left to
 * callbacks from the parent.
 */
import { Button } from 'bolm-ui/button';
import { Notice } from 'bolm-ui/notice';
import { privacyStatusRows } from 'bolm-ui/privacy/notice';
import { Skeleton } from 'bolm-ui/skeleton';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import type { ApiClient } from '@/lib/api/api-client';
import type { ModuleRecord } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { withCheckResult } from '@/modules/connection';
import { privacyNoticeLabels } from '@/modules/notice-labels';
import { useOrgModuleRights } from '@/modules/org-module-rights';
import { usePrivacyNoticeGuard } from '@/modules/use-privacy-notice';
import { closeAreaPanel } from '@/store/panels';
import { getApi } from '@/store/state';
import { FactList } from '@/ui/area/area-lines';
import { AreaDetailPanel } from '@/ui/area/area-panel';
import { ErrorFull } from '@/ui/area/area-states';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { errorMainText, errorText } from '@/ui/errors';
import { categoryLabel, joinNames, moduleAction, moduleActionLabel } from '@/ui/module-status';
import { notifyModulesChanged, openSettings } from '@/ui/window-events';
import { CompactModuleCheckNote } from './connect-lines';
import { moduleFacts } from './module-facts';
import { type ModulePanelActions, ModulePanelMenu } from './module-panel-menu';
import { ModuleHero, UsedBy } from './module-panel-parts';
import { useModuleRecord } from './use-module-record';

const close = () => closeAreaPanel('modules');

type Work = 'test' | 'off';

/**
 * Keeps just the passing state of the panel: the running action, the open confirmation and the
 * last error. The record itself belongs to the parent, so each change to it has to go through
 * setModule or reload.
 */
function LoadedPanel({
  module,
  setModule,
  reload,
  onConnect,
  onSettings,
}: ModulePanelActions & {
  module: ModuleRecord;
  setModule: (module: ModuleRecord) => void;
  reload: () => void;
}) {
  const { orgId, orgName: org, canManage } = useOrgModuleRights();
  // Null means idle. Either value blocks the test button and the menu's test entry, but only
  // 'test' also shows the loading state.
  const [busy, setBusy] = useState<Work | null>(null);
  const [confirming, setConfirming] = useState(false);
  // Text of the last failed action, or '' for none. It is cleared when the next action starts, and
  // also during rendering once the record is no longer connected. That second reset tests `error`
  // first, so it can't cause endless rendering.
  const [error, setError] = useState('');
  // Supplies both `confirm` and `dialog`. The dialog is rendered at the end of the panel, so that
  // the question has a place to appear.
  const consent = usePrivacyNoticeGuard();
  const { module_name: name, connected, status, check, agents } = module;
  const labels = privacyNoticeLabels();

  // The module may have been disconnected although the response got lost.
  if (error && !connected) setError('');

  // Runs one action at a time through the same steps: mark as busy, call, store the record or the
  // error, notify, reset. The call is inside the try, so a failed request turns into text in the
  // panel and doesn't reject the promise, which is why `test` can drop it with `void`.
  const work = async (kind: Work, act: (api: ApiClient) => Promise<ModuleRecord>) => {
    setBusy(kind);
    setError('');
    try {
      setModule(await act(getApi()!));
    } catch (failure) {
      setError(errorText(failure));
    }
    // Notify even after a failure, because the change may have succeeded although its response got lost.
    notifyModulesChanged();
    setBusy(null);
    // Closes the confirmation after a failure too, so that the error notice in the panel isn't
    // left behind an open dialog. After a test this changes nothing.
    setConfirming(false);
  };
  // testModule returns a check result and not a whole record, so it is merged into the current
  // module before `work` stores it.
  const test = () => void work('test', async (api) => withCheckResult(module, await api.testModule(name)));
  const disconnect = () =>
    work('off', async (api) => {
      const record = await api.disconnectModule(name);
      // Reached only if the request succeeded, since a rejected call leaves for the catch in
      // `work` first.
      showToast({ title: translate('arm.disconnected', { name: record.display_name }) });
      return record;
    });

  // A retired module can still be connected, but it gets no test button.
  const canTest = connected && !module.retired;
  const action = moduleAction(module);
  // The first privacy row that needs something from the person themselves, as opposed to another
  // context. It is undefined for modules that are disconnected or failing, and then the notice
  // with its button is left out.
  const openConsent =
    connected && status !== 'error'
      ? privacyStatusRows(module, { canManage, inOrg: orgId !== null, org }, labels).find(
          ({ needs, ctx }) => needs && ctx === 'user',
        )
      : undefined;

  // The next step for this module, shown in the footer. A connect or reconnect action comes first;
  // without one, a manager of a module that isn't activated gets the way to the settings. In the
  // remaining cases this is false, and if the module can't be tested either, the whole footer
  // disappears.
  const step = action ? (
    <Button variant="primary" onClick={() => onConnect(module)}>
      {moduleActionLabel(action)}
    </Button>
  ) : (
    status === 'not_activated' &&
    canManage && <Button onClick={() => openSettings('modules')}>{translate('arm.lockedAdmin')}</Button>
  );

  return (
    <AreaDetailPanel
      label={module.display_name}
      crumb={module.category ? categoryLabel(module.category) : translate(`modmgr.auth.${module.auth}`)}
      onClose={close}
      actions={
        <ModulePanelMenu
          module={module}
          busy={busy !== null}
          onTest={test}
          onConnect={onConnect}
          onSettings={onSettings}
          onDisconnect={() => setConfirming(true)}
        />
      }
      foot={
        (canTest || step) && (
          <div className="arm-panel-foot">
            {canTest && (
              <Button variant="ghost" loading={busy === 'test'} disabled={busy !== null} onClick={test}>
                {translate('modmgr.test')}
              </Button>
            )}
            {step}
          </div>
        )
      }
    >
      <div className="arm-detail">
        <ModuleHero module={module} testing={busy === 'test'} />
        {module.description && <p>{module.description}</p>}
        {module.retired && <Notice icon="mail">{module.retired.message}</Notice>}
        {status === 'not_activated' && (
          <Notice icon="lock">
            {translate(canManage ? 'arm.lockedOneAdmin' : 'arm.lockedOneMember', { org })}
          </Notice>
        )}
        {openConsent && (
          <Notice
            tone="warn"
            icon="shield"
            action={
              <Button
                size="sm"
                onClick={() =>
                  consent.confirm(module, 'user', (accepted) => {
                    // The callback may bring the updated record, which then saves a request.
                    // Without one the panel can't tell what changed, so it loads the record again.
                    if (accepted) setModule(accepted);
                    else reload();
                    notifyModulesChanged();
                  })
                }
              >
                {openConsent.action}
              </Button>
            }
          >
            {labels.needsTitle}
          </Notice>
        )}
        {check && !check.ok && <CompactModuleCheckNote check={check} />}
        {error && (
          <Notice tone="error" icon="alert" role="alert">
            {error}
          </Notice>
        )}
        <FactList rows={moduleFacts(module)} />
        <UsedBy agents={agents} />
      </div>
      {confirming && (
        <ConfirmDialog
          mark="plug"
          title={translate('arm.disconnectTitle', { name: module.display_name })}
          confirm={translate('modmgr.disconnect')}
          onConfirm={disconnect}
          onClose={() => setConfirming(false)}
        >
          {translate('modmgr.disconnectText', { name: module.display_name })}{' '}
          {agents.length > 0 && translate('modmgr.disconnectUsed', { names: joinNames(agents) })}
        </ConfirmDialog>
      )}
      {consent.dialog}
    </AreaDetailPanel>
  );
}

/** The side panel with a module's connection and the agents that use it. */
export function ModuleDetailPanel({ name, ...actions }: ModulePanelActions & { name: string }) {
  const { module, loadError, load, setModule } = useModuleRecord(name);
  // The record is tested before the error. While the hook holds a record, a failed reload
  // therefore doesn't replace the panel with the error page.
  if (module) {
    return <LoadedPanel module={module} setModule={setModule} reload={() => void load()} {...actions} />;
  }
  // Without a record there is no display name yet, so the panel carries the general title of the
  // modules area.
  return (
    <AreaDetailPanel label={translate('arm.title')} crumb={translate('arm.title')} onClose={close}>
      {loadError ? (
        <ErrorFull
          text={translate('arm.loadErr')}
          detail={errorMainText(loadError)}
          cause={loadError}
          onRetry={() => void load()}
        />
      ) : (
        <div className="arm-detail" role="status" aria-label={translate('ar.loading')}>
          <Skeleton w={40} h={40} r={10} />
          <Skeleton w="50%" h={14} />
          <Skeleton w="80%" />
          <Skeleton w="70%" />
        </div>
      )}
    </AreaDetailPanel>
  );
}
