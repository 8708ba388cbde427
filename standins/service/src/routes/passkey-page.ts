/*
 * Builds the page on which a person chooses how a passkey dialog ends. Each button sends its
 * outcome, together with the values from the address fragment, to `/auth/passkey/finish`, and the
 * link in the answer leads back to the application. The script uses `status` and `back` without
 * declaring them, so the page made by `browserPage` has to provide both.
 */
import { browserPage } from '../http/browser-page';
import type { Reply } from '../http/reply';

const WORDS = {
  de: {
    title: 'Mit Passkey anmelden',
    lead: 'Diese Seite steht für den Passkey-Dialog deines Browsers. Wähle, wie er ausgeht.',
    code: 'Mit Passkey bestätigen',
    late: 'Zu spät bestätigen',
    cancelled: 'Abbrechen',
    unknown: 'Unbekannter Passkey',
    back: 'Zurück zur App',
    failed: 'Das hat nicht geklappt. Starte die Anmeldung in der App noch einmal.',
  },
  en: {
    title: 'Sign in with a passkey',
    lead: 'This page stands in for your browser’s passkey dialog. Choose how it ends.',
    code: 'Confirm with passkey',
    late: 'Confirm too late',
    cancelled: 'Cancel',
    unknown: 'Unknown passkey',
    back: 'Back to the app',
    failed: 'That didn’t work. Start the sign-in in the app again.',
  },
};

/** Creates the passkey page for the system's browser. It ends with a link back to the application. */
export function passkeyPage(lang: 'de' | 'en'): Reply {
  const words = WORDS[lang];
  // Each outcome is at once a key of `WORDS`, the button's data attribute and the value that the
  // finish route checks against its own list of the same four. A new outcome therefore needs a
  // text in both languages and an entry in that list.
  const buttons = (['code', 'late', 'cancelled', 'unknown'] as const)
    .map((outcome) => `<button data-outcome="${outcome}">${words[outcome]}</button>`)
    .join('');
  // `JSON.stringify` turns the texts into complete string literals, so quotes or apostrophes in a
  // translation can't end the string early.
  return browserPage({
    lang,
    title: words.title,
    body: `<p>${words.lead}</p>${buttons}`,
    script: `
  const asked = new URLSearchParams(location.hash.slice(1));
  for (const button of document.querySelectorAll('button')) button.onclick = async () => {
    const answer = await fetch('/auth/passkey/finish', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ cc: asked.get('cc'), ct: asked.get('ct'), ticket: asked.get('ticket'), outcome: button.dataset.outcome }),
    });
    if (!answer.ok) { status.textContent = ${JSON.stringify(words.failed)}; return; }
    back((await answer.json()).link, ${JSON.stringify(words.back)});
  };`,
  });
}
