import { Reply } from '../http/reply';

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

/** The page that the system browser opens; it ends in a link back into the application. */
export function passkeyPage(lang: 'de' | 'en'): Reply {
  const words = WORDS[lang];
  const buttons = (['code', 'late', 'cancelled', 'unknown'] as const)
    .map((outcome) => `<button data-outcome="${outcome}">${words[outcome]}</button>`)
    .join('');
  return Reply.html(
    200,
    `<!doctype html>
<html lang="${lang}"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${words.title}</title>
<style>
  :root { color-scheme: light dark; font: 15px/1.5 system-ui, sans-serif }
  main { max-width: 22rem; margin: 15vh auto; padding: 0 1rem; display: grid; gap: .75rem }
  h1 { font-size: 1.4rem; margin: 0 }
  button, a { font: inherit; padding: .6rem 1rem; border-radius: .6rem; border: 1px solid #8886; text-align: center }
  button:first-of-type { background: #2f6f5e; color: #fff }
</style>
<main><h1>${words.title}</h1><p>${words.lead}</p>${buttons}<p role="status"></p></main>
<script>
  const asked = new URLSearchParams(location.hash.slice(1));
  for (const button of document.querySelectorAll('button')) button.onclick = async () => {
    const answer = await fetch('/auth/passkey/finish', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ cc: asked.get('cc'), ct: asked.get('ct'), ticket: asked.get('ticket'), outcome: button.dataset.outcome }),
    });
    const status = document.querySelector('[role=status]');
    if (!answer.ok) { status.textContent = ${JSON.stringify(words.failed)}; return; }
    const { link } = await answer.json();
    const back = document.createElement('a');
    back.href = link;
    back.textContent = ${JSON.stringify(words.back)};
    status.replaceChildren(back);
    location.href = link;
  };
</script></html>`,
  );
}
