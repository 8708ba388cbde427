/*
 * Starts the gallery page: it mounts `Gallery` inside the kit and toast providers and stacks the
 * sample sections under a header. Language, theme and palette start from the address and can then
 * be changed in the header. Theme and palette reach the styles as data attributes on the root
 * element.
 */
import 'bolm-ui/styles/index.css';
import '@/lib/texts/provide-all';
import './gallery.css';
import { KitProvider } from 'bolm-ui/provider';
import { Segmented } from 'bolm-ui/segmented';
import { Select } from 'bolm-ui/select';
import { PALETTE_IDS, type PaletteId } from 'bolm-ui/theme/palettes';
import { useState } from 'react';
import { createRoot } from 'react-dom/client';
import { setLanguage as setPageLanguage } from '@/lib/texts/translate';
import { ToastProvider } from '@/ui/toast-provider';
import { CatDocks } from './cat-docks';
import { Chat } from './chat';
import { Controls } from './controls';
import { Cursors } from './cursors';
import { Layers } from './layers';
import { Shared } from './shared';
import { States } from './states';

// The address sets the language, theme and palette, so that a script can take screenshots of each combination.
const wish = new URLSearchParams(location.search);

function Gallery() {
  // Everything except 'en', including a missing parameter, becomes 'de'.
  const [language, setLanguage] = useState(wish.get('lang') === 'en' ? 'en' : 'de');
  const [theme, setTheme] = useState(wish.get('theme') ?? 'system');
  // The cast only satisfies the type, so the address has to name an entry of PALETTE_IDS.
  const [palette, setPalette] = useState((wish.get('palette') ?? 'graphit') as PaletteId);
  // Called during render so that it takes effect before the sections below render; an effect would
  // run only after them.
  setPageLanguage(language);
  const root = document.documentElement;
  root.dataset.theme = theme;
  root.dataset.palette = palette;
  // Changing the key remounts the whole tree, which resets the sections' state. The three values
  // above live outside it and survive.
  return (
    <main className="gl" key={language}>
      <header className="gl-head">
        <h1>Zavi Bolm</h1>
        <Segmented
          size="sm"
          label="Language"
          value={language}
          onChange={setLanguage}
          options={[
            { value: 'de', label: 'Deutsch' },
            { value: 'en', label: 'English' },
          ]}
        />
        <Segmented
          size="sm"
          label="Mode"
          value={theme}
          onChange={setTheme}
          options={['light', 'dark', 'system'].map((value) => ({ value, label: value }))}
        />
        <Select
          size="sm"
          name="Palette"
          value={palette}
          onChange={setPalette}
          options={PALETTE_IDS.map((value) => ({ value, label: value }))}
        />
      </header>
      <Controls />
      <Layers />
      <States />
      <Chat />
      <CatDocks />
      <Cursors />
      <Shared />
    </main>
  );
}

createRoot(document.getElementById('root') as HTMLElement).render(
  <KitProvider>
    <ToastProvider>
      <Gallery />
    </ToastProvider>
  </KitProvider>,
);
