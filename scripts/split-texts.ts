import type { Plugin } from 'vite';

const TEXTS = /texts\.ts(?:\?texts=(de|en))?$/;

/**
 * Makes two files of every `defineTexts`, one a language, so that the page loads only the one it shows. Without
 * it, as in tests and the gallery, a file of texts simply brings both.
 */
export function splitTexts(): Plugin {
  return {
    name: 'split-texts',
    // After TypeScript has been taken out, so that the code can be read.
    enforce: 'post',
    transform: {
      filter: { id: TEXTS, code: 'defineTexts(' },
      handler(code, id) {
        const lang = TEXTS.exec(id)?.[1];
        if (!lang) {
          const load = (one: string) => `${one}: () => import(${JSON.stringify(`${id}?texts=${one}`)})`;
          const expect = `expectTexts({ ${load('de')}, ${load('en')} });`;
          return { code: `import { expectTexts } from '@/lib/texts/catalog';\n${expect}`, map: null };
        }
        const table = languageTable(this.parse(code), lang);
        if (!table) this.error(`${id}: expected defineTexts({ de: { … }, en: { … } })`);
        return { code: `export default ${code.slice(table.start, table.end)};`, map: null };
      },
    },
  };
}

type Ast = ReturnType<typeof import('vite').parseAst>;

function languageTable(program: Ast, lang: string) {
  for (const statement of program.body) {
    const declared = statement.type === 'ExportNamedDeclaration' ? statement.declaration : statement;
    if (declared?.type !== 'VariableDeclaration') continue;
    const call = declared.declarations[0]?.init;
    const texts = call?.type === 'CallExpression' ? call.arguments[0] : undefined;
    if (texts?.type !== 'ObjectExpression') continue;
    for (const entry of texts.properties) {
      if (entry.type === 'Property' && entry.key.type === 'Identifier' && entry.key.name === lang) {
        return entry.value;
      }
    }
  }
  return null;
}
