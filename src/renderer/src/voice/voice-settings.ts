/*
 * Keeps the voice language and the voice catalog in one module-wide `settings` object, which
 * components read through `useSyncExternalStore`. The hook's effect starts the loading, and
 * `asked` limits it to one request per API client, however many components mount. Each result goes
 * through `change`, which informs the subscribers.
 */
import { Listeners } from 'bolm-ui/listeners';
import { useEffect, useSyncExternalStore } from 'react';
import type { ApiClient } from '@/lib/api/api-client';
import type { VoiceCatalog } from '@/lib/api/voice';
import { currentLang } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { type VoiceLanguage, voiceLanguage } from './voice-languages';

interface VoiceSettings {
  loaded: boolean;
  language: VoiceLanguage | null;
  catalog: VoiceCatalog | null;
}

let settings: VoiceSettings = { loaded: false, language: null, catalog: null };
/** The API clients that last requested the settings and the voices. Cleared after a failure, to allow a retry. */
const asked: { settings?: ApiClient; catalog?: ApiClient } = {};
const listeners = new Listeners('voice settings');

/**
 * Replaces the object instead of mutating it, because React compares snapshots by identity and
 * would otherwise skip the render.
 */
function change(fields: Partial<VoiceSettings>): void {
  settings = { ...settings, ...fields };
  listeners.notify();
}

/**
 * An unsupported or missing stored value falls back to the interface language, which can also
 * yield null.
 */
const languageOf = (stored: unknown): VoiceLanguage | null =>
  voiceLanguage(stored) ?? voiceLanguage(currentLang());

async function loadSettings(api: ApiClient): Promise<void> {
  if (asked.settings === api) return;
  asked.settings = api;
  if (settings.loaded) change({ loaded: false, language: null });
  try {
    const answer = await api.getUserSettings();
    // If another client has asked in the meantime, this answer belongs to the old one and is
    // dropped.
    if (asked.settings === api) change({ loaded: true, language: languageOf(answer?.voice_language) });
  } catch {
    if (asked.settings === api) asked.settings = undefined;
  }
}

async function loadCatalog(api: ApiClient): Promise<void> {
  if (asked.catalog === api) return;
  asked.catalog = api;
  if (settings.catalog) change({ catalog: null });
  try {
    const catalog = await api.getVoiceCatalog();
    if (asked.catalog !== api) return;
    // An answer without a list of voices counts as a failure, so a later mount asks again.
    if (Array.isArray(catalog?.voices)) change({ catalog });
    else asked.catalog = undefined;
  } catch {
    if (asked.catalog === api) asked.catalog = undefined;
  }
}

/** Returns the person's voice language and, if `catalog` is set, the voices that the service offers. */
export function useVoiceSettings({ catalog = false } = {}): VoiceSettings {
  useEffect(() => {
    const api = getApi();
    if (!api) return;
    void loadSettings(api);
    if (catalog) void loadCatalog(api);
  }, [catalog]);
  return useSyncExternalStore(listeners.subscribe, () => settings);
}

export async function saveVoiceLanguage(language: VoiceLanguage): Promise<void> {
  const answer = await getApi()!.updateUserSettings({ voice_language: language });
  change({ loaded: true, language: languageOf(answer?.voice_language) });
}
