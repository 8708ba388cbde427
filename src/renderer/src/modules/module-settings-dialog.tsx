/*
 * Spreads one settings object over a dialog's title, menu, body and footer. `useModuleSettings`
 * creates it in `ModuleSettingsDialog`, and the parts receive it as a prop, so they read the same
 * record, view and phase and call back into the same actions. The view decides which main step the
 * footer offers, and the parts here keep no state of their own. The confirmation and the notice
 * dialog are rendered beside the main dialog, while the question about unsaved changes sits inside
 * it.
 */
import { StatusChip } from 'bolm-ui/badge';
import { Button } from 'bolm-ui/button';
import { Dialog } from 'bolm-ui/dialog';
import type { IconName } from 'bolm-ui/icon-names';
import { Spinner } from 'bolm-ui/spinner';
import { translate } from '@/lib/texts/translate';
import { moduleDisplayName } from '@/triggers/module-names';
import { CheckSignInButton } from '@/ui/check-sign-in-button';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { SectionError } from '@/ui/section-states';
import { SectionSkeleton } from '@/ui/skeletons';
import { useCloseOnContextSwitch } from '@/ui/use-close-on-context-switch';
import { useDiscardQuestion } from '@/ui/use-discard-question';
import { moduleStatusPill, withCheckResult } from './connection';
import { ModuleLeadIcon } from './module-lead-icon';
import { ModuleSettingsBody } from './settings-body';
import { ModuleSettingsMenu } from './settings-menu';
import { signInLabel } from './settings-view';
import { type ModuleSettings, type ModuleSettingsProps, useModuleSettings } from './use-module-settings';
import './texts';
import './modules.css';

function Title({ settings: { module, view, phase }, name }: { settings: ModuleSettings; name: string }) {
  // Until the record has arrived, the title comes from the name lookup and there is no pill,
  // because the status isn't known yet.
  const title = module?.display_name ?? moduleDisplayName(name);
  const marks = { checking: phase === 'testing', notice: view?.openConsent !== undefined };
  // The check is laid over the record first, so that a failed test shows in the pill even if the
  // record's own status still says connected.
  const pill = module && moduleStatusPill(withCheckResult(module, module.check ?? null), marks);
  return (
    <span className="mod-title">
      <ModuleLeadIcon module={module ?? { module_name: name, display_name: title }} size={22} box={36} />
      <span className="mod-title-name">{title}</span>
      {pill && (
        <StatusChip tone={pill.tone}>
          {pill.busy && <Spinner size={12} label="" />}
          {pill.text}
        </StatusChip>
      )}
    </span>
  );
}

function MainStep({ settings }: { settings: ModuleSettings }) {
  const { module, view, phase } = settings;
  if (!module || !view?.steps.main) return null;
  // Handled apart from the table below, because `CheckSignInButton` takes the check itself and
  // needs no loading or disabled state from here.
  if (view.steps.main === 'checkNow') {
    return (
      <CheckSignInButton variant="primary" icon="refresh" check={settings.checkSignIn}>
        {translate('modmgr.checkNow')}
      </CheckSignInButton>
    );
  }
  const { busy, userNoticeMissing } = view;
  // The whole table is built on each render, although only the entry for the view's main step is
  // used. Entries that don't apply must therefore cope with missing values, as
  // `view.openConsent?.action` does.
  const step = {
    activateOrg: {
      label: translate('modmgr.activateOrg'),
      loading: phase === 'activating',
      disabled: view.orgNoticeMissing,
      onClick: settings.activate,
    },
    consent: {
      label: view.openConsent?.action,
      // Relies on the view choosing `consent` only while a consent is open. The `!` is evaluated
      // on the click, so building the table doesn't fail without one.
      onClick: () => settings.acceptNotice(view.openConsent!.ctx),
    },
    save: {
      label: translate('modmgr.saveTest'),
      loading: phase === 'saving',
      disabled: busy || userNoticeMissing,
      onClick: settings.save,
    },
    signIn: {
      label: signInLabel(module, view),
      icon: 'external',
      loading: phase === 'opening',
      disabled: busy || userNoticeMissing,
      onClick: settings.startSignIn,
    },
    edit: { label: translate('modmgr.reconnect'), icon: 'edit', onClick: settings.edit },
    enable: {
      label: translate('modmgr.activate'),
      loading: phase === 'saving',
      disabled: busy || userNoticeMissing,
      onClick: settings.save,
    },
  }[view.steps.main] as {
    label: string;
    icon?: IconName;
    loading?: boolean;
    disabled?: boolean;
    onClick: () => unknown;
  };
  // What remains in `look` goes straight to the button, so a property added to the table would
  // reach it too.
  const { label, onClick, ...look } = step;
  return (
    <Button variant="primary" {...look} onClick={() => void onClick()}>
      {label}
    </Button>
  );
}

function Confirmation({ settings }: { settings: ModuleSettings }) {
  const { module, confirmation } = settings;
  if (!module || !confirmation) return null;
  const name = { name: module.display_name };
  // Stays an empty string if the module lists no agents, and the sentence about them is then left
  // out below. Two agents named Post and Sales give “Post, Sales”.
  const names = { names: module.agents.map((agent) => agent.name).join(', ') };
  // Two questions share this dialog. Any value other than `disconnect` is treated as switching the
  // module off, in title, text and button alike.
  const ends = confirmation === 'disconnect';
  return (
    <ConfirmDialog
      mark={ends ? 'plug' : 'power'}
      title={translate(ends ? 'modmgr.disconnectTitle' : 'modmgr.deactivateTitle', name)}
      confirm={translate(ends ? 'modmgr.disconnect' : 'modmgr.deactivate')}
      onConfirm={settings.confirmed}
      onClose={() => settings.ask(null)}
    >
      {translate(ends ? 'modmgr.disconnectText' : 'modmgr.deactivateText', name)}{' '}
      {names.names &&
        (ends ? (
          translate('modmgr.disconnectUsed', names)
        ) : (
          <b>{translate('modmgr.deactivateUsed', names)}</b>
        ))}
    </ConfirmDialog>
  );
}

/** The dialog with all settings of a module, in which the person connects, tests and disconnects it. */
export function ModuleSettingsDialog(props: ModuleSettingsProps) {
  const { name, onClose } = props;
  // Gets `onClose` itself rather than `close`, so a switch of context doesn't go through the
  // question about unsaved changes.
  useCloseOnContextSwitch(onClose);
  const settings = useModuleSettings(props);
  const { module, view, loadError } = settings;
  // The ways out that the person chooses go through `leave`, and `settings.edited` tells the hook
  // whether there is something to lose.
  const { leave, question } = useDiscardQuestion(settings.edited);
  const close = () => leave(onClose);
  // While a connected module is being edited, the footer button ends the editing and the dialog
  // stays open. A module that isn't connected has no settings view to go back to, so there the
  // same button closes the dialog.
  const cancelsEdit = view?.showForm && module?.connected && settings.editing;
  // Before the module is connected, the steps towards that should stand out, not the button that closes the dialog.
  const alone = module?.connected ? 'primary' : 'secondary';
  return (
    <>
      <Dialog
        size="md"
        title={<Title settings={settings} name={name} />}
        description={module?.description}
        more={<ModuleSettingsMenu settings={settings} />}
        asks
        onClose={close}
        footer={
          <>
            <Button
              variant={view?.steps.main ? 'ghost' : alone}
              onClick={cancelsEdit ? settings.cancelEditing : close}
            >
              {translate(cancelsEdit || view?.inBrowser ? 'cancel' : 'done')}
            </Button>
            <MainStep settings={settings} />
          </>
        }
      >
        {module ? (
          <ModuleSettingsBody settings={settings} />
        ) : loadError ? (
          <SectionError error={loadError} onRetry={() => void settings.load()} />
        ) : (
          <SectionSkeleton />
        )}
        {question}
      </Dialog>
      <Confirmation settings={settings} />
      {settings.noticeDialog}
    </>
  );
}
