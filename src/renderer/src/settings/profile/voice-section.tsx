/*
 * Lets the person choose the spoken language and whether dictated text is sent at once. The
 * language is first held as a pending choice and goes through the page's save bar, while the
 * switch applies its change directly. The choices come from the service's catalog, or from a
 * built-in list if that gives nothing usable.
 */
import { Switch } from 'bolm-ui/switch';
import { useMemo, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { useSaveBarSection } from '@/ui/save/save-bar-section';
import { SettingsCard, SettingsField, SettingsGroupHead } from '@/ui/settings-rows';
import { setDictationAutoSend, useDictationAutoSend } from '@/voice/dictation-prefs';
import { VOICE_LANGUAGES, type VoiceLanguage, voiceLanguage } from '@/voice/voice-languages';
import { saveVoiceLanguage, useVoiceSettings } from '@/voice/voice-settings';
import { LanguagePicker } from './language-picker';

/** Each language's name in that language, used if the service sends no list of languages. */
const OWN_NAMES: Record<VoiceLanguage, string> = {
  de: 'Deutsch',
  en: 'English',
  fr: 'Français',
  es: 'Español',
  it: 'Italiano',
  pt: 'Português',
  nl: 'Nederlands',
};

export function VoiceLanguageSection() {
  const { loaded, language, catalog } = useVoiceSettings({ catalog: true });
  const [pending, setPending] = useState<VoiceLanguage | null>(null);
  const autoSend = useDictationAutoSend();
  // Codes that voiceLanguage doesn't recognise are dropped. The built-in names therefore appear
  // while there is no catalog, and also if none of its entries can be used.
  const options = useMemo(() => {
    const listed = (catalog?.languages ?? []).flatMap(({ code, name }) => {
      const spoken = voiceLanguage(code);
      return spoken ? [{ code: spoken, name }] : [];
    });
    if (listed.length > 0) return listed;
    return VOICE_LANGUAGES.map((code) => ({ code, name: OWN_NAMES[code] }));
  }, [catalog]);

  // Picking the saved language again gives a count of 0, since there is nothing to save.
  useSaveBarSection({
    id: 'voiceLanguage',
    label: translate('voiceChat.settingsTitle'),
    count: pending !== null && pending !== language ? 1 : 0,
    save: async () => {
      if (!pending) return;
      await saveVoiceLanguage(pending);
      // Clears only the choice that was saved. If "fr" is being saved and the person picks "it"
      // meanwhile, "it" stays pending. If saving throws, this line isn't reached and the choice is
      // kept.
      setPending((now) => (now === pending ? null : now));
    },
    discard: () => setPending(null),
  });

  return (
    <>
      <SettingsGroupHead>{translate('s1.acc.voice')}</SettingsGroupHead>
      <SettingsCard>
        <SettingsField title={translate('s1.acc.voiceLang')} sub={translate('s1.acc.voiceLangHint')}>
          <LanguagePicker
            label={translate('voiceChat.language')}
            placeholder={translate('s1.acc.voiceLangNone')}
            value={pending ?? language}
            options={options}
            disabled={!loaded}
            onChange={(code) => setPending((now) => voiceLanguage(code) ?? now)}
          />
        </SettingsField>
        <SettingsField title={translate('dict.autoSend')} sub={translate('s1.acc.autoSendHint')}>
          <Switch label={translate('dict.autoSend')} on={autoSend} onChange={setDictationAutoSend} />
        </SettingsField>
      </SettingsCard>
    </>
  );
}
