import { useCallback, useEffect, useRef, useState } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { ModuleCheck, ModuleRecord } from '@/lib/records/modules';
import { registerModuleNames } from '@/store/agents/modules';
import { getApi, useStore } from '@/store/state';
import { onModulesChanged } from '@/ui/window-events';
import { withCheckResult } from './connection';

/** The connection tests and list requests since the last switch to another organisation or the personal context. */
interface Visit {
  tested: Set<string>;
  asked: number;
  /** The number of the latest request that was answered. Responses to older ones are ignored. */
  answered: number;
}

interface ModuleList {
  data: ModuleRecord[] | null;
  err: ApiError | null;
  checking: ReadonlySet<string>;
}

const without = (names: ReadonlySet<string>, name: string) =>
  new Set([...names].filter((each) => each !== name));

const EMPTY: ModuleList = { data: null, err: null, checking: new Set() };

/** Loads the modules of the current organisation or the personal context, with the state of each connection. */
export function useBolmModules() {
  const orgId = useStore((state) => state.contextOrgId);
  const [list, setList] = useState(EMPTY);
  const current = useRef<Visit | null>(null);

  const check = useCallback(async (name: string, fresh = false): Promise<ModuleCheck | null> => {
    const visit = current.current;
    const change = (next: (list: ModuleList) => Partial<ModuleList>) => {
      if (current.current === visit) setList((before) => ({ ...before, ...next(before) }));
    };
    change(({ checking }) => ({ checking: new Set(checking).add(name) }));
    const result =
      (await getApi()
        ?.testModule(name, { cached: !fresh })
        .catch(() => null)) ?? null;
    change(({ data, checking }) => {
      // The tested connection has been replaced in the meantime.
      if (!checking.has(name)) return {};
      return {
        checking: without(checking, name),
        data:
          result && data ? data.map((m) => (m.module_name === name ? withCheckResult(m, result) : m)) : data,
      };
    });
    return result;
  }, []);

  const load = useCallback(
    async (silent: boolean) => {
      const visit = current.current;
      const api = getApi();
      if (!visit || !api) return;
      visit.asked += 1;
      const mine = visit.asked;
      if (!silent) setList((before) => ({ ...before, err: null }));
      const isLate = () => current.current !== visit || mine < visit.answered;
      try {
        const data = await api.listBolmModules();
        if (isLate()) return;
        visit.answered = mine;
        setList((before) => ({ ...before, data, err: null }));
        registerModuleNames(data);
        for (const module of data) {
          if (!module.connected || module.check || visit.tested.has(module.module_name)) continue;
          visit.tested.add(module.module_name);
          void check(module.module_name);
        }
      } catch (failure) {
        if (!silent && !isLate()) setList((before) => ({ ...before, err: toApiError(failure) }));
      }
    },
    [check],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs again when the context changes
  useEffect(() => {
    current.current = { tested: new Set(), asked: 0, answered: 0 };
    setList(EMPTY);
    void load(false);
    const refresh = () => void load(true);
    const stop = onModulesChanged(refresh);
    window.addEventListener('focus', refresh);
    return () => {
      current.current = null;
      stop();
      window.removeEventListener('focus', refresh);
    };
  }, [orgId, load]);

  const replace = useCallback((module: ModuleRecord) => {
    const visit = current.current;
    // Ignores responses that are still on their way, because they are older than this change.
    if (visit) visit.answered = visit.asked + 1;
    setList((before) => ({
      ...before,
      checking: without(before.checking, module.module_name),
      data: before.data?.map((each) => (each.module_name === module.module_name ? module : each)) ?? null,
    }));
  }, []);

  return { ...list, reload: () => void load(false), replace, check };
}
