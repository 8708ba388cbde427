/** For tests, benches and the gallery: they show parts of the page without its start, which loads the texts. */

import { catalog } from './catalog';
import { provideTexts } from './translate';

provideTexts(catalog);
