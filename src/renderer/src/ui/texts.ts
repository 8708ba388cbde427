/*
 * Registers the German and English wording of a set of keys and adds these keys to the Texts type
 * of the catalog. Components name a key to translate instead of importing the strings, so a
 * renamed key has to be changed at its callers as well. Both languages hold the same keys with the
 * same placeholders, and a new text belongs in both. Equal German texts are no reason to merge two
 * keys: agents.activate and modmgr.activate are both "Aktivieren", but "Activate" and "Enable" in
 * English.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'ac.back': 'Zurück',
    'ac.closeEsc': 'Schließen (Esc)',
    'ac.deleteText': 'Chats und Verlauf von {name} verschwinden. Das lässt sich nicht rückgängig machen.',
    'ac.deleteTextMail':
      'Chats und Verlauf von {name} verschwinden, das Postfach {address} wird getrennt. Das lässt sich nicht rückgängig machen.',
    'ac.pauseInstead': 'Stattdessen pausieren',
    'ac.typeToConfirm': 'Zum Bestätigen „{name}“ eintippen',
    'ac.undo': 'Rückgängig',
    'ac.undoFailed': 'Rückgängig machen hat nicht geklappt',

    'agentDel.button': 'Agent löschen',
    'agentDel.confirm': 'Endgültig löschen',
    'agentDel.title': '{name} löschen?',

    'agents.activate': 'Aktivieren',
    'agents.activeHintOff':
      'Reagiert auf nichts: Nachrichten und Erwähnungen wecken ihn nicht, Zeitpläne, Mails und Ereignisse starten keinen Lauf. Nach dem Aktivieren bearbeitet er Mails aus der Zwischenzeit, verpasste Zeitplan-Termine holt er nicht nach.',
    'ac.mods.gone': 'Dieses Modul gibt es hier nicht mehr.',
    'agents.activeOff': 'Deaktiviert',
    'agents.deactivate': 'Deaktivieren',
    'agents.deactivateBusy':
      '{name} arbeitet gerade. Beim Deaktivieren wird die laufende Arbeit abgebrochen.',
    'agents.deactivateTitle': '{name} deaktivieren?',
    'agents.nowOff': '{name} ist deaktiviert',
    'agents.nowOn': '{name} ist wieder aktiv',
    'agents.off': 'deaktiviert',
    'agents.toggleFailed': 'Konnte nicht umschalten',

    'ar.more': 'Mehr',

    'arm.addMcp': 'Eigenen MCP-Server hinzufügen',
    'arm.tabMcp': 'MCP-Server',
    'arm.and': '{a} und {b}',
    'arm.cat.accounting': 'Buchhaltung',
    'arm.cat.analytics': 'Auswertung',
    'arm.cat.calendar': 'Kalender',
    'arm.cat.chat': 'Kommunikation',
    'arm.cat.code': 'Code',
    'arm.cat.commerce': 'Handel',
    'arm.cat.crm': 'Vertrieb',
    'arm.cat.dev': 'Entwicklung',
    'arm.cat.docs': 'Wissen',
    'arm.cat.files': 'Dateien',
    'arm.cat.mail': 'Mail',
    'arm.cat.media': 'Medien',
    'arm.cat.monitoring': 'Überwachung',
    'arm.cat.other': 'Weitere',
    'arm.cat.shipping': 'Versand',
    'arm.cat.shopping': 'Einkauf',
    'arm.cat.tickets': 'Tickets',
    'arm.failed': 'antwortet nicht',

    'board.openCard': 'Karte öffnen: {title}',

    'chat.replies': '{n} Antworten',
    'chat.reply1': '1 Antwort',

    'confirm.remove': 'Entfernen',

    'conn.serverAnswer': 'Antwort des Servers',

    'edit.discard': 'Verwerfen',
    'edit.discardQ': 'Änderungen verwerfen?',
    'edit.keep': 'Weiter bearbeiten',

    'empty.nohit': 'Keine Treffer',

    'error.collapse': 'Fehler einklappen',
    'error.copied': 'Kopiert',
    'error.copy': 'Kopieren',
    'error.copyError': 'Fehler kopieren',
    'error.expand': 'Ganzen Fehler zeigen',

    'files.goFailed': 'Die Nachricht ließ sich nicht laden.',
    'files.gone': 'Die Nachricht gibt es nicht mehr.',
    'files.reset': 'Filter zurücksetzen',

    'loading.d1.messages': 'Nachrichten werden geladen',
    'loading.d1.rows': 'Wird geladen',

    'modmgr.activate': 'Aktivieren',
    'modmgr.connect': 'Verbinden',
    'modmgr.reconnect': 'Neu verbinden',
    'modmgr.status.checking': 'Prüfe …',
    'modmgr.status.connected': 'Verbunden',
    'modmgr.status.connectedOrg': 'Über die Org verbunden',
    'modmgr.status.error': 'Fehler',
    'modmgr.usedBy': 'Genutzt von {names}',

    'mods.expiredShort': 'Zugang abgelaufen',

    'orgNew.logoChange': 'Logo ändern',
    'orgNew.logoRemove': 'Entfernen',
    'orgNew.logoSize': 'Das Bild ist größer als 8 MB.',
    'orgNew.logoType': 'Das ist kein Bild, das sich lesen lässt.',
    'orgNew.logoUpload': 'Logo hochladen',

    'os.module': 'Dein Mac',
    'os.module@win': 'Dein Computer',

    'preview.copyFailed': 'Kopieren fehlgeschlagen',

    'profile.saveFailed': 'Speichern fehlgeschlagen',

    'reminders.tomorrow': 'Morgen',

    's1.legal.dpa': 'Auftragsverarbeitung (AVV)',
    's1.more': 'Mehr',

    'state.activityFilteredTitle': 'Keine Läufe',
    'state.activityTitle': 'Noch keine Aktivität',
    'state.agentsHint': 'Legst du einen Agent an, steht er hier.',
    'state.auditHint': 'Was Agents auf diesem Mac tun, steht hier.',
    'state.auditHint@win': 'Was Agents auf diesem Computer tun, steht hier.',
    'state.error': 'Fehler',
    'state.fieldMasksHint':
      'Sobald ein Modul Ereignisse liefert, legst du hier fest, welche Felder geschützt sind.',
    'state.fieldMasksTitle': 'Keine Module mit Ereignissen',
    'state.galleryTitle': 'Nichts gefunden',
    'state.historyHint': 'Was zu dieser Sache geschrieben wird, steht hier.',
    'state.historyTitle': 'Noch keine Nachrichten',
    'state.idle': 'bereit',
    'state.mentionHint': 'Tippe weiter oder lösche das @, um ohne Erwähnung zu schreiben.',
    'state.privacyMcpHint': 'Verbundene MCP-Server stehen hier mit ihren Regeln.',
    'state.privacyModulesHint': 'Aktive Module der Organisation stehen hier mit ihren Regeln.',
    'state.remindersTitle': 'Keine offenen Erinnerungen',
    'state.runStepsTitle': 'Keine Schritte',
    'state.screenMissingTitle': 'Eigener Bildschirm nicht verfügbar',
    'state.sleeping': 'schläft',
    'state.termsHintRead': 'Begriffe, die Admins eintragen, stehen hier.',
    'state.termsTitle': 'Noch keine Begriffe',
    'state.waiting': 'wartet',
    'state.working': 'arbeitet',

    'table.copied': 'Kopiert',
    'table.copy': 'Kopieren',
    'table.expand': 'Tabelle im Vollbild',
    'table.exportCsv': 'Als CSV sichern',
    'table.region': 'Tabelle, waagrecht scrollbar',
    'table.showAll': 'Alle {n} Zeilen',
    'table.showLess': 'Weniger anzeigen',
    'table.size': '{cols} Spalten · {rows} Zeilen',
    'table.title': 'Tabelle',
  },
  en: {
    'ac.back': 'Back',
    'ac.closeEsc': 'Close (Esc)',
    'ac.deleteText': 'Chats and history of {name} disappear. This cannot be undone.',
    'ac.deleteTextMail':
      'Chats and history of {name} disappear and the mailbox {address} is disconnected. This cannot be undone.',
    'ac.pauseInstead': 'Pause instead',
    'ac.typeToConfirm': 'Type “{name}” to confirm',
    'ac.undo': 'Undo',
    'ac.undoFailed': 'Undo didn’t work',

    'agentDel.button': 'Delete agent',
    'agentDel.confirm': 'Delete for good',
    'agentDel.title': 'Delete {name}?',

    'agents.activate': 'Activate',
    'agents.activeHintOff':
      'Reacts to nothing: messages and mentions don’t wake it, schedules, emails and events start no run. Once activated it handles emails that arrived in the meantime, missed schedule times are not caught up.',
    'ac.mods.gone': 'This module is no longer here.',
    'agents.activeOff': 'Deactivated',
    'agents.deactivate': 'Deactivate',
    'agents.deactivateBusy': '{name} is working right now. Deactivating stops the running work.',
    'agents.deactivateTitle': 'Deactivate {name}?',
    'agents.nowOff': '{name} is deactivated',
    'agents.nowOn': '{name} is active again',
    'agents.off': 'deactivated',
    'agents.toggleFailed': 'Could not switch',

    'ar.more': 'More',

    'arm.addMcp': 'Add your own MCP server',
    'arm.tabMcp': 'MCP servers',
    'arm.and': '{a} and {b}',
    'arm.cat.accounting': 'Accounting',
    'arm.cat.analytics': 'Analytics',
    'arm.cat.calendar': 'Calendar',
    'arm.cat.chat': 'Messaging',
    'arm.cat.code': 'Code',
    'arm.cat.commerce': 'Commerce',
    'arm.cat.crm': 'Sales',
    'arm.cat.dev': 'Development',
    'arm.cat.docs': 'Knowledge',
    'arm.cat.files': 'Files',
    'arm.cat.mail': 'Mail',
    'arm.cat.media': 'Media',
    'arm.cat.monitoring': 'Monitoring',
    'arm.cat.other': 'More',
    'arm.cat.shipping': 'Shipping',
    'arm.cat.shopping': 'Shopping',
    'arm.cat.tickets': 'Tickets',
    'arm.failed': 'not responding',

    'board.openCard': 'Open card: {title}',

    'chat.replies': '{n} replies',
    'chat.reply1': '1 reply',

    'confirm.remove': 'Remove',

    'conn.serverAnswer': 'Server response',

    'edit.discard': 'Discard',
    'edit.discardQ': 'Discard changes?',
    'edit.keep': 'Keep editing',

    'empty.nohit': 'No results',

    'error.collapse': 'Collapse error',
    'error.copied': 'Copied',
    'error.copy': 'Copy',
    'error.copyError': 'Copy error',
    'error.expand': 'Show full error',

    'files.goFailed': 'Could not load the message.',
    'files.gone': 'That message no longer exists.',
    'files.reset': 'Reset filters',

    'loading.d1.messages': 'Loading messages',
    'loading.d1.rows': 'Loading',

    'modmgr.activate': 'Enable',
    'modmgr.connect': 'Connect',
    'modmgr.reconnect': 'Reconnect',
    'modmgr.status.checking': 'Checking …',
    'modmgr.status.connected': 'Connected',
    'modmgr.status.connectedOrg': 'Connected via the org',
    'modmgr.status.error': 'Error',
    'modmgr.usedBy': 'Used by {names}',

    'mods.expiredShort': 'Access expired',

    'orgNew.logoChange': 'Change logo',
    'orgNew.logoRemove': 'Remove',
    'orgNew.logoSize': 'The image is larger than 8 MB.',
    'orgNew.logoType': 'This is not an image that can be read.',
    'orgNew.logoUpload': 'Upload logo',

    'os.module': 'Your Mac',
    'os.module@win': 'Your computer',

    'preview.copyFailed': 'Copy failed',

    'profile.saveFailed': 'Saving failed',

    'reminders.tomorrow': 'Tomorrow',

    's1.legal.dpa': 'Data processing agreement (DPA)',
    's1.more': 'More',

    'state.activityFilteredTitle': 'No runs',
    'state.activityTitle': 'No activity yet',
    'state.agentsHint': 'When you create an agent, it shows up here.',
    'state.auditHint': 'What agents do on this Mac shows up here.',
    'state.auditHint@win': 'What agents do on this computer shows up here.',
    'state.error': 'error',
    'state.fieldMasksHint':
      'As soon as a module delivers events, you decide here which fields are protected.',
    'state.fieldMasksTitle': 'No modules with events',
    'state.galleryTitle': 'Nothing found',
    'state.historyHint': 'What is written about this shows up here.',
    'state.historyTitle': 'No messages yet',
    'state.idle': 'ready',
    'state.mentionHint': 'Keep typing, or delete the @ to write without a mention.',
    'state.privacyMcpHint': 'Connected MCP servers show up here with their rules.',
    'state.privacyModulesHint': 'Active modules of the organization show up here with their rules.',
    'state.remindersTitle': 'No open reminders',
    'state.runStepsTitle': 'No steps',
    'state.screenMissingTitle': 'Own screen not available',
    'state.sleeping': 'asleep',
    'state.termsHintRead': 'Terms that admins add show up here.',
    'state.termsTitle': 'No terms yet',
    'state.waiting': 'waiting',
    'state.working': 'working',

    'table.copied': 'Copied',
    'table.copy': 'Copy',
    'table.expand': 'Open table full screen',
    'table.exportCsv': 'Save as CSV',
    'table.region': 'Table, scrolls sideways',
    'table.showAll': 'All {n} rows',
    'table.showLess': 'Show less',
    'table.size': '{cols} columns · {rows} rows',
    'table.title': 'Table',
  },
});

/**
 * Extends the existing catalog module instead of declaring a new one, which works because this
 * file has imports and exports and is therefore a module itself. The path must lead to the same
 * module as the import at the top, or the keys would not reach the Texts interface declared there.
 * This block affects types alone and disappears when the code is built. The wording is handed over
 * by the defineTexts call, so this module also has to be loaded before its texts can be found.
 */
declare module '@/lib/texts/catalog' {
  // Has to stay an interface: declarations of the same interface merge, whereas a type alias of
  // that name would be a duplicate. The body is empty because the members are inherited from Keys,
  // which is computed from the type of the table. An entry that is added above therefore becomes
  // part of Texts without an edit here, and one that is removed drops out again.
  interface Texts extends Keys<typeof texts> {}
}
