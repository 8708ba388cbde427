/*
 * Builds a complete HTML page with its styles and script in a single reply with status 200. The
 * fixed part of the script defines `back`, which first puts a link into the status line and then
 * opens it, so the user can still click if the browser doesn't follow by itself.
 */
import { Reply } from './reply';

interface BrowserPage {
  /**
   * Sets the page's language attribute only; callers pass texts that are already translated.
   * `Call.lang` yields the same two values.
   */
  lang: 'de' | 'en';
  /**
   * Appears twice, as the title of the window and as the heading.
   */
  title: string;
  /** The HTML below the title. */
  body: string;
  /**
   * Runs after `status` and `back` are defined and in the same scope, so it can use both but must
   * not declare those names again.
   */
  script: string;
}

/** Creates a page for the system's browser. Its script can call `back(link, text)` to return to the application. */
export const browserPage = ({ lang, title, body, script }: BrowserPage): Reply =>
  Reply.html(
    200,
    `<!doctype html>
<html lang="${lang}"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${title}</title>
<style>
  :root { color-scheme: light dark; font: 15px/1.5 system-ui, sans-serif }
  main { max-width: 22rem; margin: 15vh auto; padding: 0 1rem; display: grid; gap: .75rem }
  h1 { font-size: 1.4rem; margin: 0 }
  button, a { font: inherit; padding: .6rem 1rem; border-radius: .6rem; border: 1px solid #8886; text-align: center }
  button:first-of-type { background: #2f6f5e; color: #fff }
</style>
<main><h1>${title}</h1>${body}<p role="status"></p></main>
<script>
  const status = document.querySelector('[role=status]');
  const back = (link, text) => {
    const way = document.createElement('a');
    way.href = link;
    way.textContent = text;
    status.replaceChildren(way);
    location.href = link;
  };
  ${script}
</script></html>`,
  );
