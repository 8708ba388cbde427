/*
 * Derives what the interface says about a module from its record: its status pill, the next
 * possible action, the reason for a failure, who uses it and whether it matches a search. The
 * functions keep no state and read `status` independently of each other, so a new status has to be
 * considered in each of them. Wording comes from the translations, and `looksExpired` decides in
 * both the pill and the failure text whether an error is put down to an expired sign-in.
 */
import type { IconName } from 'bolm-ui/icon-names';
import { moduleCategoryIcon } from 'bolm-ui/icon-names';
import type { ModuleRecord } from '@/lib/records/modules';
import { hasText, translate } from '@/lib/texts/translate';
import './module-icon.css';

type ModuleAction = 'reconnect' | 'connect' | 'activate' | null;

interface ModulePill {
  tone: 'wait' | 'err' | 'ok';
  text: string;
}

// Phrases with which services describe a rejected sign-in. A match is only a guess.
const EXPIRED_WORDS =
  /expired|abgelaufen|ungültig|ungueltig|invalid|unauthori[sz]ed|authenticat|401|bad credentials|bearer|token|issuer id|private key|forbidden|403/i;

export const looksExpired = (text: string | null | undefined): boolean =>
  Boolean(text && EXPIRED_WORDS.test(text));

/**
 * Joins all names but the last with commas and lets the translation add the last one: A, B and C
 * pass "A, B" and "C". One name is returned alone, and an empty list gives an empty string.
 */
export function joinNames(list: readonly { name: string }[]): string {
  const names = list.map((each) => each.name);
  const last = names.pop() ?? '';
  return names.length ? translate('arm.and', { a: names.join(', '), b: last }) : last;
}

export function categoryLabel(category: string): string {
  // The key is built at run time, so a category without a translation is possible. It is shown
  // with a capital first letter.
  const key = `arm.cat.${category}`;
  return hasText(key) ? translate(key) : category.charAt(0).toUpperCase() + category.slice(1);
}

export const categoryIcon = (category: string): IconName => moduleCategoryIcon(category) ?? 'tag';

/**
 * A running check hides the last known status. States other than `error` and `connected` get no
 * pill.
 */
export function moduleConnectionPill(module: ModuleRecord, checking?: boolean): ModulePill | null {
  if (checking) return { tone: 'wait', text: translate('modmgr.status.checking') };
  if (module.status === 'error') {
    const key = looksExpired(module.check?.error) ? 'mods.expiredShort' : 'modmgr.status.error';
    return { tone: 'err', text: translate(key) };
  }
  if (module.status !== 'connected') return null;
  const key = module.source === 'org' ? 'modmgr.status.connectedOrg' : 'modmgr.status.connected';
  return { tone: 'ok', text: translate(key) };
}

export function StatusPill({ s }: { s: { tone?: ModulePill['tone']; text: string } | null | undefined }) {
  if (!s) return null;
  return (
    <span className="ar-state" data-s={s.tone}>
      {s.tone && <span className="ar-dot" />}
      {s.text}
    </span>
  );
}

/**
 * Returns null if there is nothing to do, as for a connected or retired module. A module that
 * needs no sign-in is activated instead of connected.
 */
export function moduleAction(module: ModuleRecord): ModuleAction {
  if (module.retired) return null;
  if (module.status === 'error') return 'reconnect';
  if (module.status !== 'not_connected') return null;
  return module.auth === 'none' ? 'activate' : 'connect';
}

export const moduleActionLabel = (action: ModuleAction): string =>
  action ? translate(`modmgr.${action}`) : '';

export function moduleFailureText(module: ModuleRecord): string {
  if (looksExpired(module.check?.error)) return translate('mods.expiredShort');
  // Drops one final period, so the message can stand as a label. A missing or empty message gives
  // the general text.
  return module.reconnect?.message.replace(/\.$/, '') || translate('arm.failed');
}

/**
 * Names the agents only while the module is connected or failing, and otherwise falls back to its
 * description.
 */
export function moduleUsedByText(module: ModuleRecord): string {
  const inUse = module.status === 'connected' || module.status === 'error';
  if (inUse && module.agents?.length) return translate('modmgr.usedBy', { names: joinNames(module.agents) });
  return module.description ?? '';
}

/**
 * Each word of the query must occur somewhere in the joined fields, in any order and also as part
 * of a word. An empty query matches every module, because it splits into one empty word.
 */
export function moduleMatches(module: ModuleRecord, query: string): boolean {
  const category = module.category ? categoryLabel(module.category) : '';
  // `join` turns missing fields into empty strings, so they never add the word "undefined" to the
  // text.
  const text = [module.display_name, module.module_name, module.description, category]
    .join(' ')
    .toLowerCase();
  return query
    .toLowerCase()
    .split(/\s+/)
    .every((word) => text.includes(word));
}
