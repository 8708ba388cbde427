/*
 * Holds the wording of voice calls in German and English and makes its keys known to the type
 * system. The strings pass through `defineTexts` as one object with a block per language, and the
 * type of the result then flows into the `Texts` interface of the catalog module. The keys are
 * therefore written down only as object properties, and the type follows when one is added,
 * renamed or removed. Nothing here picks a language or fills in a placeholder, so the code that
 * uses a text has to supply values such as `{name}`.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'callD1.away': 'Antwortet gerade nicht',
    'callD1.connecting': 'Verbindet …',
    'callD1.denied': 'Kein Mikrofonzugriff',
    'callD1.errorSub': 'hat einen Fehler',
    'callD1.label': 'Sprachanruf',
    'callD1.listening': 'Hört zu',
    'callD1.mic': 'Mikrofon',
    'callD1.mute': 'Stummschalten',
    'callD1.muted': 'Du bist stumm',
    'callD1.mutedHint': '{name} hört nichts, bis du das Mikrofon wieder einschaltest.',
    'callD1.mutedHintGroup': 'Niemand hört dich, bis du das Mikrofon wieder einschaltest.',
    'callD1.mutedShort': 'Stumm',
    'callD1.noMic': 'Kein Mikrofon',
    'callD1.offline': 'Keine Verbindung',
    'callD1.openSettings': 'Einstellungen öffnen',
    'callD1.retry': 'Erneut versuchen',
    'callD1.showMain': 'Gespräch im Hauptfenster zeigen',
    'callD1.speaking': 'Spricht',
    'callD1.speakingName': '{name} spricht',
    'callD1.switch': 'Wechseln',
    'callD1.switchFailed': '{name} ließ sich nicht anrufen. Der Anruf geht hier weiter.',
    'callD1.switchHead': 'Weitersprechen mit',
    'callD1.switchLabel': 'Agent wechseln',
    'callD1.thinking': 'Denkt nach',
    'callD1.thinkingLine': 'Denkt nach …',
    'callD1.unmute': 'Mikrofon einschalten',
    'callD1.unreachable': '{name} ist pausiert und antwortet nicht. Was du sagst, steht danach im Chat.',
    'callD1.unreachableError':
      '{name} hat gerade einen Fehler. Was du sagst, steht im Chat, die Antwort bleibt vielleicht aus.',
    'callD1.weak': 'Wartet auf Verbindung',
    'callD1.weakHint': 'Schwache Verbindung. Bolm verbindet neu, Untertitel kommen etwas später.',
    'callD1.write': 'Schreiben',
    'callD1.you': 'Du',

    'voiceChat.denied':
      'Bolm darf das Mikrofon oder die Spracherkennung nicht nutzen. Bitte erlaube es in den Systemeinstellungen.',
    'voiceChat.denied@win':
      'Bolm darf das Mikrofon nicht nutzen. Bitte erlaube es in den Windows-Einstellungen unter Datenschutz und Sicherheit → Mikrofon.',
    'voiceChat.failed': 'Die Spracherkennung ist gerade nicht verfügbar.',
    'voiceChat.languageFailed': 'Der Sprachmodus ließ sich nicht laden.',
    'voiceChat.languageHint':
      'In dieser Sprache hört Bolm dir in Anrufen zu, und die Agents antworten mit ihrer eigenen Stimme.',
    'voiceChat.languageNone':
      'Für die Sprache deines Kontos gibt es noch keine Stimmen. Wähle eine Sprache, bis dahin gibt es keine Anrufe.',
    'voiceChat.noMic': 'Kein Mikrofon gefunden.',
    'voiceChat.open': 'Sprachchat',
    'voiceChat.sendFailed': 'Die Nachricht ging nicht raus. Bitte sag es noch einmal.',
    'voiceChat.takenOver': 'Der Anruf wurde auf einem anderen Gerät übernommen.',
    'voiceChat.typeFailed':
      'Die Nachricht ging nicht raus, sie steht im Gespräch und lässt sich dort erneut senden.',
    'voiceChat.voiceFailed': 'Das Vorlesen ging nicht, die Antwort steht im Gespräch.',
    'voiceChat.windowDm': 'Anruf mit {name}',
    'voiceChat.windowThread': 'Anruf im Thread: {title}',
  },
  en: {
    'callD1.away': 'Not answering right now',
    'callD1.connecting': 'Connecting …',
    'callD1.denied': 'No microphone access',
    'callD1.errorSub': 'has an error',
    'callD1.label': 'Voice call',
    'callD1.listening': 'Listening',
    'callD1.mic': 'Microphone',
    'callD1.mute': 'Mute',
    'callD1.muted': 'You are muted',
    'callD1.mutedHint': '{name} hears nothing until you turn the microphone back on.',
    'callD1.mutedHintGroup': 'Nobody hears you until you turn the microphone back on.',
    'callD1.mutedShort': 'Muted',
    'callD1.noMic': 'No microphone',
    'callD1.offline': 'No connection',
    'callD1.openSettings': 'Open settings',
    'callD1.retry': 'Try again',
    'callD1.showMain': 'Show conversation in main window',
    'callD1.speaking': 'Speaking',
    'callD1.speakingName': '{name} is speaking',
    'callD1.switch': 'Switch',
    'callD1.switchFailed': '{name} could not be called. The call goes on here.',
    'callD1.switchHead': 'Keep talking with',
    'callD1.switchLabel': 'Switch agent',
    'callD1.thinking': 'Thinking',
    'callD1.thinkingLine': 'Thinking …',
    'callD1.unmute': 'Unmute',
    'callD1.unreachable': '{name} is paused and will not answer. What you say ends up in the chat.',
    'callD1.unreachableError':
      '{name} has an error right now. What you say is in the chat, the answer may not come.',
    'callD1.weak': 'Waiting for connection',
    'callD1.weakHint': 'Weak connection. Bolm is reconnecting, captions come a little later.',
    'callD1.write': 'Type',
    'callD1.you': 'You',

    'voiceChat.denied':
      'Bolm may not use the microphone or speech recognition. Please allow it in System Settings.',
    'voiceChat.denied@win':
      'Bolm may not use the microphone. Please allow it in Windows Settings under Privacy & security → Microphone.',
    'voiceChat.failed': 'Speech recognition is not available right now.',
    'voiceChat.languageFailed': 'Voice mode could not be loaded.',
    'voiceChat.languageHint':
      'Bolm listens to you in calls in this language, and the agents answer in their own voice.',
    'voiceChat.languageNone':
      'There are no voices for your account language yet. Pick a language, until then there are no calls.',
    'voiceChat.noMic': 'No microphone found.',
    'voiceChat.open': 'Voice chat',
    'voiceChat.sendFailed': 'The message did not go out. Please say it again.',
    'voiceChat.takenOver': 'The call was taken over on another device.',
    'voiceChat.typeFailed': 'The message did not go out, it is in the conversation to send again.',
    'voiceChat.voiceFailed': 'Reading aloud failed, the answer is in the conversation.',
    'voiceChat.windowDm': 'Call with {name}',
    'voiceChat.windowThread': 'Call in thread: {title}',
  },
});

/**
 * Interface declarations with the same name merge, so this adds the keys to `Texts` without
 * editing the catalog, and other modules can extend it in the same way. It works as an addition
 * because the file has imports and is thus a module itself; in a plain script, the block would
 * declare the module instead. `typeof texts` reads only the type, and the block produces no code
 * at run time. The compiler can therefore accept a key even where this file was never loaded. The
 * body stays empty because all members come from `Keys`.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
