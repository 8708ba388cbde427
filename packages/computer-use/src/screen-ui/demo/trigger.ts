import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { app, screen } from 'electron';
import { overlayReset } from '../../overlay';
import { AGENTS, log, ui } from './ask';
import { mainWindow, spots } from './places';
import { parallel, research, writing } from './scenes';

const LOOK_MS = 100;
const MOST_LOGGED = 4000;

/** Plays scenes one after another, whenever their name is written to the file. */
export async function watchTrigger(file: string): Promise<void> {
  await mkdir(dirname(file), { recursive: true });
  await writeFile(file, '');
  log('wartet auf', file);
  let busy = false;
  const look = async () => {
    const text = (await readFile(file, 'utf8').catch(() => '')).trim();
    if (!text) return;
    await writeFile(file, '');
    log('Szene', text);
    await scene(text).catch((error) => log('Fehler', error));
    log('fertig', text);
  };
  setInterval(() => {
    if (busy) return;
    busy = true;
    void look()
      .catch((error) => log('Fehler', error))
      .finally(() => {
        busy = false;
      });
  }, LOOK_MS).unref();
}

async function scene(text: string): Promise<void> {
  const [name = '', ...words] = text.split(/\s+/);
  switch (name) {
    case 'fenster':
      return arrangeWindow(Number(words[0]) || 900, Number(words[1]) || 1200);
    case 'aufraeumen':
      for (const agent of Object.values(AGENTS)) await ui(agent, { op: 'clear' });
      return overlayReset();
    case 'js': {
      const result = await mainWindow()?.webContents.executeJavaScript(text.slice(name.length));
      return log('js', (JSON.stringify(result) ?? 'undefined').slice(0, MOST_LOGGED));
    }
    case 'recherche':
      return research(await spots());
    case 'schreiben':
      return writing(await spots());
    case 'parallel':
      return void (await parallel(await spots()));
    default:
      log('unbekannte Szene:', name);
  }
}

function arrangeWindow(width: number, height: number): void {
  const window = mainWindow();
  if (!window) return;
  const { workArea } = screen.getDisplayMatching(window.getBounds());
  const size = { width: Math.min(workArea.width, width), height: Math.min(workArea.height, height) };
  window.setBounds({
    x: Math.round(workArea.x + (workArea.width - size.width) / 2),
    y: workArea.y,
    ...size,
  });
  window.show();
  window.moveTop();
  app.focus({ steal: true });
  log('fenster', JSON.stringify(window.getBounds()));
}
