import { useCallback, useEffect, useRef, useState } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { ModuleCheck, ModuleRecord } from '@/lib/records/modules';
import { registerModuleNames } from '@/store/modules';
import { getApi, useStore } from '@/store/state';
import { onModulesChanged } from '@/ui/window-events';
import { withCheckResult } from './connection';

/** What belongs to one context; another one starts afresh. */
interface Visit {
  tested: Set<string>;
  asked: number;
  /** The newest request whose answer stands: older ones have nothing to add. */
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

/** The service's modules as the person stands with each of them where they work. */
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
      // The connection that was tested has been replaced since.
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

  // biome-ignore lint/correctness/useExhaustiveDependencies: with every change of the context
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
    // What is still on its way was read before the change.
    if (visit) visit.answered = visit.asked + 1;
    setList((before) => ({
      ...before,
      checking: without(before.checking, module.module_name),
      data: before.data?.map((each) => (each.module_name === module.module_name ? module : each)) ?? null,
    }));
  }, []);

  return { ...list, reload: () => void load(false), replace, check };
}
