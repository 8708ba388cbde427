import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'confirm.claudePurgeHint': 'Danach musst du dich bei Claude neu anmelden.',
    'confirm.claudeText': 'Deine Agents mit Claude-Laufzeit pausieren, bis du wieder verbindest.',
    'confirm.claudeTitle': 'Claude Code trennen?',
    'confirm.codexPurgeHint':
      'Meldet dich bei OpenAI ab und löscht die Codex-Sitzungen. Danach brauchst du einen neuen Code.',
    'confirm.codexText': 'Deine Agents mit Codex-Laufzeit pausieren, bis du wieder verbindest.',
    'confirm.codexTitle': 'Codex trennen?',

    'rt.agents1': '1 Agent läuft damit',
    'rt.agentsN': '{n} Agents laufen damit',
    'rt.claudeBy': 'Von Anthropic',
    'rt.claudeFine':
      'Geht mit Claude Pro oder Max. Kein API-Key: Das Token bleibt in deinem isolierten Container, nicht in Zavis Datenbank. Die Pseudonymisierung deiner Organisation gilt weiterhin.',
    'rt.codexBy': 'Von OpenAI',
    'rt.codexFine':
      'Geht mit ChatGPT Plus, Pro, Team oder Business. Kein API-Key: Die Anmeldung bleibt in deinem isolierten Container, nicht in Zavis Datenbank.',
    'rt.intro':
      'Agents denken mit Zavi oder mit deinem eigenen Abo bei Anthropic bzw. OpenAI. Hier verbindest du die Konten; womit ein Agent läuft, stellst du am Agent ein.',
    'rt.signedIn': 'Angemeldet als',

    'settings.claude': 'Claude Code',
    'settings.claudeAlt': 'Stattdessen Token einfügen',
    'settings.claudeAltHint':
      'Führe auf deinem Rechner `claude setup-token` aus und füge den Token ein, den es ausgibt. Er beginnt mit `sk-ant-oat`.',
    'settings.claudeCode': 'Code aus dem Browser',
    'settings.claudeCodePlaceholder': 'Code einfügen',
    'settings.claudeCodeSubmit': 'Verbinden',
    'settings.claudeDisconnect': 'Trennen',
    'settings.claudePurge': 'Token und Claude-Daten vollständig löschen',
    'settings.claudeReopen': 'Anmeldeseite öffnen',
    'settings.claudeStart': 'Verbinden',
    'settings.claudeStartHint': 'Du meldest dich im Browser an und bringst einen Code mit zurück.',
    'settings.claudeState.awaiting_code': 'Wartet auf Code',
    'settings.claudeState.connected': 'Verbunden',
    'settings.claudeState.error': 'Fehler',
    'settings.claudeState.not_connected': 'Nicht verbunden',
    'settings.claudeState.starting': 'Wird gestartet …',
    'settings.claudeTokenPlaceholder': 'sk-ant-oat…',
    'settings.claudeTokenSubmit': 'Token speichern',
    'settings.claudeUnavailable': 'Die Claude-Verknüpfung ist auf dem Server noch nicht verfügbar.',
    'settings.codex': 'Codex',
    'settings.codexAlt': 'Stattdessen auth.json einfügen',
    'settings.codexAltHint':
      'Melde dich auf deinem Rechner mit `codex login` bei ChatGPT an (kein API-Key) und füge den Inhalt von `~/.codex/auth.json` hier ein.',
    'settings.codexAltSubmit': 'Speichern',
    'settings.codexAltWarn':
      'Danach dort nicht `codex logout` ausführen, das widerruft die Anmeldung auch hier. Die lokale Kopie am besten nicht weiter nutzen, sonst können sich beide gegenseitig abmelden.',
    'settings.codexAnyDevice': 'Das geht auch auf deinem Handy.',
    'settings.codexCode': 'Dein Code',
    'settings.codexCopied': 'Kopiert',
    'settings.codexCopy': 'Kopieren',
    'settings.codexEnter': 'Diesen Code eingeben',
    'settings.codexExpired': 'Der Code ist abgelaufen.',
    'settings.codexNewCode': 'Neuen Code holen',
    'settings.codexNoPseudo': 'Bei Codex werden Inhalte nicht pseudonymisiert.',
    'settings.codexOpen': 'Anmeldeseite öffnen',
    'settings.codexPurge': 'Anmeldung und Codex-Sitzungen vollständig löschen',
    'settings.codexRequirement':
      'In ChatGPT unter [[Einstellungen → Sicherheit]] die Geräte-Anmeldung erlauben; bei Business/Enterprise muss der Admin sie freischalten.',
    'settings.codexStart': 'Verbinden',
    'settings.codexStartHint': 'Du bekommst einen Code und gibst ihn im Browser ein.',
    'settings.codexStartingHint': 'Beim ersten Mal kann das bis zu einer Minute dauern.',
    'settings.codexState.awaiting_login': 'Wartet auf Bestätigung',
    'settings.codexState.connected': 'Verbunden',
    'settings.codexState.error': 'Fehler',
    'settings.codexState.not_connected': 'Nicht verbunden',
    'settings.codexState.starting': 'Wird vorbereitet …',
    'settings.codexUnavailable': 'Die Codex-Verknüpfung ist auf dem Server noch nicht verfügbar.',
    'settings.codexValid': 'Der Code gilt 15 Minuten.',
    'settings.codexValidFor': 'noch {time}',
    'settings.codexWaiting': 'Wartet auf deine Bestätigung im Browser',
  },
  en: {
    'confirm.claudePurgeHint': 'You will need to sign in to Claude again afterwards.',
    'confirm.claudeText': 'Your agents on the Claude runtime pause until you connect again.',
    'confirm.claudeTitle': 'Disconnect Claude Code?',
    'confirm.codexPurgeHint':
      'Signs you out at OpenAI and deletes the Codex sessions. You will need a new code afterwards.',
    'confirm.codexText': 'Your agents on the Codex runtime pause until you connect again.',
    'confirm.codexTitle': 'Disconnect Codex?',

    'rt.agents1': '1 agent runs on it',
    'rt.agentsN': '{n} agents run on it',
    'rt.claudeBy': 'By Anthropic',
    'rt.claudeFine':
      "Works with Claude Pro or Max. No API key: the token stays in your isolated container, not in Zavi's database. Your organisation's pseudonymisation still applies.",
    'rt.codexBy': 'By OpenAI',
    'rt.codexFine':
      "Works with ChatGPT Plus, Pro, Team or Business. No API key: the sign-in stays in your isolated container, not in Zavi's database.",
    'rt.intro':
      'Agents think with Zavi or with your own plan at Anthropic or OpenAI. Connect the accounts here; which one an agent runs on is set on the agent.',
    'rt.signedIn': 'Signed in as',

    'settings.claude': 'Claude Code',
    'settings.claudeAlt': 'Paste a token instead',
    'settings.claudeAltHint':
      'Run `claude setup-token` on your computer and paste the token it prints. It begins with `sk-ant-oat`.',
    'settings.claudeCode': 'Code from the browser',
    'settings.claudeCodePlaceholder': 'Paste code',
    'settings.claudeCodeSubmit': 'Connect',
    'settings.claudeDisconnect': 'Disconnect',
    'settings.claudePurge': 'Delete token and Claude data completely',
    'settings.claudeReopen': 'Open sign-in page',
    'settings.claudeStart': 'Connect',
    'settings.claudeStartHint': 'You sign in in the browser and bring a code back here.',
    'settings.claudeState.awaiting_code': 'Waiting for code',
    'settings.claudeState.connected': 'Connected',
    'settings.claudeState.error': 'Error',
    'settings.claudeState.not_connected': 'Not connected',
    'settings.claudeState.starting': 'Starting …',
    'settings.claudeTokenPlaceholder': 'sk-ant-oat…',
    'settings.claudeTokenSubmit': 'Save token',
    'settings.claudeUnavailable': 'Claude linking is not available on the server yet.',
    'settings.codex': 'Codex',
    'settings.codexAlt': 'Paste auth.json instead',
    'settings.codexAltHint':
      'Sign in to ChatGPT on your computer with `codex login` (not an API key) and paste the contents of `~/.codex/auth.json` here.',
    'settings.codexAltSubmit': 'Save',
    'settings.codexAltWarn':
      'Do not run `codex logout` there afterwards, it revokes the sign-in here too. Better stop using the local copy, otherwise both can sign each other out.',
    'settings.codexAnyDevice': 'This works on your phone too.',
    'settings.codexCode': 'Your code',
    'settings.codexCopied': 'Copied',
    'settings.codexCopy': 'Copy',
    'settings.codexEnter': 'Enter this code',
    'settings.codexExpired': 'The code has expired.',
    'settings.codexNewCode': 'Get a new code',
    'settings.codexNoPseudo': 'Codex content is not pseudonymised.',
    'settings.codexOpen': 'Open the sign-in page',
    'settings.codexPurge': 'Delete sign-in and Codex sessions completely',
    'settings.codexRequirement':
      'In ChatGPT, allow device code sign-in under [[Settings → Security]]; in Business/Enterprise workspaces your admin has to enable it.',
    'settings.codexStart': 'Connect',
    'settings.codexStartHint': 'You get a code and enter it in the browser.',
    'settings.codexStartingHint': 'The first time this can take up to a minute.',
    'settings.codexState.awaiting_login': 'Waiting for confirmation',
    'settings.codexState.connected': 'Connected',
    'settings.codexState.error': 'Error',
    'settings.codexState.not_connected': 'Not connected',
    'settings.codexState.starting': 'Preparing …',
    'settings.codexUnavailable': 'Codex linking is not available on the server yet.',
    'settings.codexValid': 'The code is valid for 15 minutes.',
    'settings.codexValidFor': '{time} left',
    'settings.codexWaiting': 'Waiting for you to confirm in the browser',
  },
});

declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
