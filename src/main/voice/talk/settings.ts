import type { TalkSettings, TalkSettingsView } from '@shared/bolm-bridge';
import { type BothLanguages, inLang } from '@shared/both-languages';
import { lang } from '../../texts/t';
import { defaultPlace } from './clean-settings';
import { STOP_KEYS, TALK_KEYS } from './keys';
import { PLATFORM_KEYS, talk } from './state';

export function getTalkSettings(): TalkSettingsView {
  const said = (text: BothLanguages) => inLang(lang(), text);
  return {
    ...talk.settings,
    keys: TALK_KEYS[PLATFORM_KEYS].map(({ id, label, note }) => ({
      id,
      label: said(label),
      ...(note && { note: said(note) }),
    })),
    stopKeys: STOP_KEYS[PLATFORM_KEYS].map(({ id, label }) => ({ id, label: said(label) })),
    mode: talk.mode,
  };
}

/** Reads the settings that a page may change. The position of the cat can only be changed at the cat itself. */
export function readPatch(sent: unknown): Partial<TalkSettings> {
  const raw = (sent !== null && typeof sent === 'object' ? sent : {}) as Record<string, unknown>;
  const texts = ['stopKey', 'key', 'target'] as const;
  const place = placeFrom(raw);
  return {
    ...Object.fromEntries(texts.flatMap((key) => (typeof raw[key] === 'string' ? [[key, raw[key]]] : []))),
    ...(place && { place }),
    ...((raw.answer === 'speak' || raw.answer === 'show') && { answer: raw.answer }),
    ...(raw.notes !== null &&
      typeof raw.notes === 'object' && { notes: { ...talk.settings.notes, ...raw.notes } }),
  };
}

function placeFrom({ place, catVisible }: Record<string, unknown>): TalkSettings['place'] | null {
  // Any text is accepted here, because invalid settings are corrected before they are stored.
  if (typeof place === 'string') return place as TalkSettings['place'];
  if (catVisible === false) return 'off';
  return catVisible === true && talk.settings.place === 'off' ? defaultPlace(PLATFORM_KEYS) : null;
}
