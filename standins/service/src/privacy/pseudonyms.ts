/*
 * Finds personal details in a text and swaps them for placeholders, using an organisation's own
 * terms and, if detection is on, known names and patterns. `preview` collects the matches from
 * `found`, drops the exceptions, resolves overlaps and asks `keyOf` for each placeholder. `keyOf`
 * stores new keys in the organisation's lists, so even a preview or a call of `touches` can add
 * keys and update when they were last seen.
 */
import type { CustomTerm, PrivacyPreview, PseudoException, PseudonymKey } from '@/lib/records/pseudonyms';
import { entityCode, entityType } from '@/rules/entity-types';
import { customers } from '../demo/customers';
import type { World } from '../world/world';
import type { PrivacySettingsStore } from './settings';

interface Lists {
  terms: CustomTerm[];
  exceptions: PseudoException[];
  keys: PseudonymKey[];
}

interface Found {
  start: number;
  value: string;
  type: string;
}

const same = (a: string, b: string) => a.toLowerCase() === b.toLowerCase();
const escaped = (text: string) => text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');

/**
 * `matchAll` throws a TypeError for a pattern without the `g` flag, so new patterns need it too.
 */
const PATTERNS: [type: string, pattern: RegExp][] = [
  ['EMAIL', /[\w.+-]+@[\w-]+(\.[\w-]+)+/g],
  ['IBAN', /\b[A-Z]{2}\d{2}( ?\d{4}){4}( ?\d{1,4})?\b/g],
  ['PHONE', /(?<![\w.])(\+\d{2}|0)[\d /-]{6,}\d/g],
];

/** Replaces personal details with placeholders before an AI reads them, separately for each organisation. */
export class Pseudonyms {
  private readonly orgs = new Map<string, Lists>();

  constructor(
    private readonly world: World,
    private readonly settings: PrivacySettingsStore,
  ) {}

  /**
   * Creates the lists on first use and returns the stored object itself, so changes that callers
   * make to it persist.
   */
  of(org: string): Lists {
    let lists = this.orgs.get(org);
    if (!lists) {
      lists = { terms: [], exceptions: [], keys: [] };
      this.orgs.set(org, lists);
    }
    return lists;
  }

  /** Returns the placeholder record of a value. The same value always gets the same one. */
  keyOf(org: string, value: string, type: string): PseudonymKey {
    const { keys } = this.of(org);
    // Case is ignored and the type isn't compared: a value first stored as `PER` keeps that
    // placeholder when it is later found as `ORG`.
    let key = keys.find((each) => same(each.value, value));
    if (!key) {
      const id = this.world.id('key');
      // Skips the leading `0.` of the random number, takes up to four characters and fills a short
      // result with zeros.
      const letters = Math.random().toString(36).slice(2, 6).padEnd(4, '0');
      key = { id, value, placeholder: `${entityCode(type)}_${letters}`, entity_type: type };
      keys.unshift(key);
    }
    key.last_seen_at = this.world.now();
    return key;
  }

  private *found(org: string, text: string): Generator<Found> {
    // The lookarounds keep a name from matching inside a longer word, as `Ana` in `Anabel`. They
    // use Unicode letters because `\b` treats umlauts as word boundaries.
    const names = (type: string, values: readonly string[]) =>
      values.map((value): [string, RegExp] => [
        type,
        new RegExp(`(?<![\\p{L}\\p{N}])${escaped(value)}(?![\\p{L}\\p{N}])`, 'giu'),
      ]);
    const state = this.settings.of(org);
    const people = [...this.world.users.values()].map((user) => `${user.firstName} ${user.lastName}`);
    const detected = [
      ...names('PER', [...customers.people, ...people]),
      ...names('ORG', customers.companies),
      ...names('LOC', customers.places),
      ...PATTERNS,
    ].filter(([type]) => state.categories.get(entityCode(type)) ?? true);
    // Own terms skip the category filter and apply even when `auto_detect` is off.
    const own = this.of(org).terms.flatMap((term) =>
      names(entityType(term.entity_type), [term.entity_value]),
    );
    for (const [type, pattern] of [...own, ...(state.auto_detect ? detected : [])])
      for (const match of text.matchAll(pattern)) yield { start: match.index, value: match[0], type };
  }

  preview(org: string, text: string): PrivacyPreview {
    const { exceptions } = this.of(org);
    const parts: PrivacyPreview['parts'] = [];
    let at = 0;
    // At the same start the longer match comes first, so that it wins below.
    const found = [...this.found(org, text)]
      .filter(({ value }) => !exceptions.some(({ term }) => same(term, value)))
      .sort((a, b) => a.start - b.start || b.value.length - a.value.length);
    for (const { start, value, type } of found) {
      // Skips matches that overlap one already replaced. With matches of 9 and 4 characters at
      // position 0, the first moves `at` to 9 and the second is dropped.
      if (start < at) continue;
      if (start > at) parts.push({ text: text.slice(at, start) });
      parts.push({ text: this.keyOf(org, value, type).placeholder, original: value, type });
      at = start + value.length;
    }
    if (at < text.length) parts.push({ text: text.slice(at) });
    const replaced = parts.filter(({ original }) => original).length;
    return { enabled: this.settings.of(org).enabled, replaced, parts };
  }

  /** Whether anything in a message is replaced before an AI reads it. */
  touches = (org: string | null, text: string): boolean =>
    org !== null && this.settings.of(org).enabled && this.preview(org, text).replaced > 0;
}
