/*
 * Asks for consent to a module's privacy notice in a single dialog, which the calling view
 * renders. Guarding an action, confirming consent and merely viewing a notice each create a
 * request, and opening it ends the one before. If no notice is at hand, it is loaded; accepting
 * then passes its hash to the request's own `accept` function, whose outcome closes the dialog or
 * updates it. The `current` ref says which request counts, while the `shown` state holds what is
 * drawn, so answers that arrive for an ended request change nothing.
 */
import {
  type NoticeContext,
  noticeDecision,
  type PrivacyNotice,
  parsePrivacyNotice,
} from 'bolm-ui/privacy/notice';
import { type NoticeMode, PrivacyNoticeDialog } from 'bolm-ui/privacy/notice-dialog';
import { useEffect, useRef, useState } from 'react';
import { ApiError } from '@/lib/api/api-error';
import type { Agent } from '@/lib/records/agents';
import type { ModuleRecord } from '@/lib/records/modules';
import { currentLang } from '@/lib/texts/translate';
import { Markdown } from '@/rich-text/markdown';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';
import { privacyNoticeLabels } from './notice-labels';

/**
 * What became of an accepted notice. Both strings end the request, and only `done` counts as
 * accepted. The objects keep the dialog open, with a newer notice or with an error.
 */
type Outcome = 'done' | 'failed' | { notice: PrivacyNotice } | { error: string };

interface NoticeRequest {
  module: ModuleRecord;
  mode: NoticeMode;
  ctx: NoticeContext;
  org?: string | null;
  /**
   * Missing if the notice is only viewed; the hook's `accept` then does nothing.
   */
  accept?: (hash: string) => Promise<Outcome>;
  /** Called once when the request ends, for whatever reason. */
  onEnd?: (accepted: boolean) => void;
}

interface Shown {
  request: NoticeRequest;
  /**
   * Null while the notice loads, and also after loading has failed, when `error` is set.
   */
  notice: PrivacyNotice | null;
  error: string | null;
  busy: boolean;
}

export interface GuardOptions {
  ctx: NoticeContext;
  mode: 'connect' | 'activate';
  org?: string | null;
  /** Whether the person already has a connection, which is only renewed. */
  existing?: boolean;
}

/** The action that needs consent. `hash` is the version of the notice that the person has just accepted. */
export type GuardedAction = (hash?: string) => Promise<void>;

const NOBODY: ReadonlyMap<string, Agent> = new Map();

/**
 * The hash in the module's record stands in for one that the answer lacks.
 */
const noticeIn = (answer: unknown, { module_name, privacy_notice }: ModuleRecord): PrivacyNotice | null =>
  parsePrivacyNotice(answer, module_name, currentLang(), privacy_notice?.hash);

/** Returns the notice that the person has to accept first, if the service refused an action for that reason. */
export const privacyNoticeFromError = (failure: unknown, module: ModuleRecord): PrivacyNotice | null =>
  failure instanceof ApiError && failure.privacyRequired === 'required'
    ? noticeIn(failure.data, module)
    : null;

/** Shows a module's privacy notice, and asks the person to accept it if needed. The view has to render `dialog`. */
export function usePrivacyNoticeGuard() {
  const [shown, setShown] = useState<Shown | null>(null);
  // A ref, because async code has to see at once that a request has ended, without waiting for a
  // render.
  const current = useRef<NoticeRequest | null>(null);

  // Created once per component, so these functions keep their identity. They would see outdated
  // values if they used `shown` directly; they work with the ref, the setter and their arguments
  // instead.
  const [actions] = useState(() => {
    const change = (request: NoticeRequest, fields: Partial<Shown>) => {
      if (current.current === request) setShown((before) => before && { ...before, ...fields });
    };

    const end = (request: NoticeRequest | null, accepted: boolean) => {
      // Makes ending a request twice harmless: the second call finds another request or none, so
      // `onEnd` runs once.
      if (!request || current.current !== request) return;
      // Cleared before `onEnd` is called, so that a callback which opens another request doesn't
      // have it wiped out here.
      current.current = null;
      setShown(null);
      request.onEnd?.(accepted);
    };

    const load = async (request: NoticeRequest) => {
      const { loadFailed } = privacyNoticeLabels();
      const { module } = request;
      try {
        const notice = noticeIn(await getApi()?.getModulePrivacy(module.module_name), module);
        change(request, notice ? { notice } : { error: loadFailed });
      } catch (failure) {
        change(request, { error: `${loadFailed} ${errorText(failure)}` });
      }
    };

    const open = (request: NoticeRequest, notice: PrivacyNotice | null = null) => {
      // Ends the previous request as not accepted.
      end(current.current, false);
      current.current = request;
      setShown({ request, notice, error: null, busy: false });
      if (!notice) void load(request);
    };

    const accept = async ({ request, notice, busy }: Shown) => {
      // Ignores the click while the notice is missing, while an earlier attempt runs, or if there
      // is nothing to accept.
      if (!request.accept || !notice || busy) return;
      change(request, { busy: true, error: null });
      const outcome = await request.accept(notice.hash);
      // After `failed`, `end` calls `resolve(false)` on a promise that `guard` has already
      // rejected, which has no effect.
      if (typeof outcome === 'string') end(request, outcome === 'done');
      else change(request, { busy: false, error: privacyNoticeLabels().outdated, ...outcome });
    };

    /** Runs the action, after asking for consent if needed. Resolves to whether it ran, and rejects if it fails. */
    const guard = async (module: ModuleRecord, options: GuardOptions, action: GuardedAction) => {
      const { ctx, mode, org, existing } = options;
      // The promise settles through `onEnd`: true once the action has succeeded, false if the
      // person cancels, another request takes over or the view unmounts.
      const ask = (notice?: PrivacyNotice) =>
        new Promise<boolean>((resolve, reject) => {
          const attempt = async (hash: string): Promise<Outcome> => {
            try {
              await action(hash);
              return 'done';
            } catch (failure) {
              // The notice may have changed since it was shown. The newer one then replaces it in
              // the dialog, and accepting that runs the action again with the new hash.
              const newer = privacyNoticeFromError(failure, module);
              if (newer) return { notice: newer };
              // Has to happen before `failed` is returned, because that outcome ends the request
              // and would otherwise resolve the promise to false and hide the error.
              reject(failure);
              return 'failed';
            }
          };
          open({ module, mode, ctx, org, accept: attempt, onEnd: resolve }, notice);
        });
      const decision = noticeDecision(module, ctx);
      if (decision === 'ask') return ask();
      // Without a notice there is nothing to ask, so a new connection stops here without a dialog.
      // An existing one goes on to the action.
      if (decision === 'missing' && !existing) return false;
      try {
        await action();
        return true;
      } catch (failure) {
        // The record may suggest that no consent is missing while the service still refuses. If
        // the refusal contains a notice, the action is repeated after consent; other errors reach
        // the caller.
        const notice = privacyNoticeFromError(failure, module);
        if (notice) return ask(notice);
        throw failure;
      }
    };

    /** Asks for missing consent without another action. `onAccepted` gets null if the service returns no record. */
    const confirm = (
      module: ModuleRecord,
      ctx: NoticeContext,
      onAccepted: (module: ModuleRecord | null) => void,
      org?: string | null,
    ) => {
      const name = module.module_name;
      const attempt = async (hash: string): Promise<Outcome> => {
        try {
          onAccepted((await getApi()?.acceptModulePrivacy(name, { hash, context: ctx })) ?? null);
          return 'done';
        } catch (failure) {
          // Takes a newer notice from any API error that contains one, whatever its code. The
          // record's hash is no substitute here, as it may belong to the version just refused.
          const newer = failure instanceof ApiError && parsePrivacyNotice(failure.data, name, currentLang());
          return newer ? { notice: newer } : { error: errorText(failure) };
        }
      };
      open({ module, mode: 'confirm', ctx, org, accept: attempt });
    };

    const view = (module: ModuleRecord) => open({ module, mode: 'view', ctx: 'user' });
    return { guard, confirm, view, accept, end };
  });

  // `actions` keeps its identity, so this cleanup runs on unmounting. It reads the ref at that
  // moment and so ends whichever request is open then.
  useEffect(() => () => actions.end(current.current, false), [actions]);

  const { guard, confirm, view } = actions;
  const dialog = shown && (
    <PrivacyNoticeDialog
      module={shown.request.module.display_name}
      notice={shown.notice}
      mode={shown.request.mode}
      org={shown.request.ctx === 'org' ? (shown.request.org ?? null) : null}
      error={shown.error}
      busy={shown.busy}
      labels={privacyNoticeLabels()}
      language={currentLang()}
      renderText={(text) => <Markdown text={text} doc agentsBySlug={NOBODY} />}
      onAccept={() => void actions.accept(shown)}
      onCancel={() => actions.end(shown.request, false)}
    />
  );
  return { guard, confirm, view, dialog };
}
