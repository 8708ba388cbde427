/*
 * Checks the menus as plain data, without opening one. It covers how accelerators are normalized
 * and turned into key presses, that no chord occurs twice within a menu, and which entries are
 * visible in the installed application. The last part does the same for the context menu, whose
 * entries depend on what was clicked.
 */
import { describe, expect, it } from 'vitest';
import { contextMenuModel } from '../window/context-menu-model';
import { accelerators, normalizeAccel, pressEvent } from './accelerators';
import { appMenuModel, type MenuNode, titleBarMenuModel } from './menu-model';

describe('accelerators', () => {
  // Each row holds an accelerator, its spelling on macOS and its spelling elsewhere. In the last
  // row, the key is the separator character itself.
  it.each([
    ['CmdOrCtrl+Shift+Alt+V', 'alt+shift+cmd+v', 'ctrl+alt+shift+v'],
    ['Cmd+Ctrl+O', 'ctrl+cmd+o', 'ctrl+cmd+o'],
    ['CmdOrCtrl+Plus', 'cmd+plus', 'ctrl+plus'],
    ['CmdOrCtrl++', 'cmd++', 'ctrl++'],
  ])('have one spelling for macOS and one for other systems: %s', (accel, mac, other) => {
    expect([normalizeAccel(accel, true), normalizeAccel(accel, false)]).toEqual([mac, other]);
  });

  it('become the key presses that the page expects', () => {
    expect(pressEvent('CmdOrCtrl+,', true)).toEqual({ keyCode: ',', modifiers: ['meta'] });
    expect(pressEvent('Ctrl+Alt+O', false)).toEqual({ keyCode: 'O', modifiers: ['control', 'alt'] });
    // Only keys of a single character are put in upper case, so the name 'plus' stays in lower
    // case.
    expect(pressEvent('CmdOrCtrl+Plus', false)).toEqual({ keyCode: 'plus', modifiers: ['control'] });
  });

  // Four combinations of platform and `dev`, with updates on so that their entry is included.
  const variants = [true, false].flatMap((mac) =>
    [true, false].map((dev) => ({ mac, dev, updates: true, lang: 'de' as const })),
  );
  it.each(variants)('are unique within a menu: %o', (options) => {
    // Each menu is checked by itself, because the title bar's popup deliberately repeats chords of
    // the menu bar and a joint list would contain duplicates.
    const models = [appMenuModel(options), ...(options.mac ? [] : [titleBarMenuModel(options)])];
    for (const model of models) {
      const chords = accelerators(model, options.mac).map((entry) => entry.chord);
      // The set drops repetitions, so the lists are equal only if there were none, and a failure
      // shows the repeated chord.
      expect(chords).toEqual([...new Set(chords)]);
      // Reserved for the global shortcut that stops a working agent.
      expect(chords).not.toContain('alt+cmd+.');
    }
  });
});

/**
 * Reduces a model to what a user sees: hidden entries disappear, separators become dashes, and a
 * menu becomes an object with its label as the key.
 */
const visible = (model: readonly MenuNode[]): unknown[] =>
  model
    .filter((node) => node === 'separator' || !node.hidden)
    .map((node) =>
      node === 'separator' ? '—' : node.sub ? { [node.label ?? '']: visible(node.sub) } : node.label,
    );

it('shows the installed application’s menus', () => {
  const installed = { dev: false, updates: true };
  expect(visible(appMenuModel({ ...installed, mac: true, lang: 'en' }))).toMatchSnapshot('macOS, English');
  expect(visible(appMenuModel({ ...installed, mac: false, lang: 'de' }))).toMatchSnapshot('Windows, German');
  expect(visible(titleBarMenuModel({ ...installed, mac: false, lang: 'de' }))).toMatchSnapshot(
    'title bar, German',
  );
});

describe('right click', () => {
  const flags = { canCut: true, canCopy: true, canPaste: false };
  const clicked = { isEditable: false, selectionText: '', linkURL: '', editFlags: flags };
  // Writes a role by its name, with ' off' if it is disabled, and any other entry by its kind.
  const kinds = (change: Partial<typeof clicked>, mac = true) =>
    contextMenuModel({ ...clicked, ...change }, mac).map((item) =>
      item.kind === 'role' ? `${item.role}${item.enabled ? '' : ' off'}` : item.kind,
    );

  it('offers only the entries that make sense for the clicked place', () => {
    // The flags allow cutting and copying, yet a selection of nothing but a space leaves both off.
    // Paste is off because of its flag.
    expect(kinds({ isEditable: true, selectionText: ' ' })).toEqual([
      'cut off',
      'copy off',
      'paste off',
      'separator',
      'selectAll',
    ]);
    // Selected text takes precedence over the link beneath it, so there is no 'copy-link'. The
    // next case shows that looking up is limited to macOS.
    expect(kinds({ selectionText: 'word', linkURL: 'https://a.example' })).toEqual([
      'copy',
      'separator',
      'look-up',
    ]);
    expect(kinds({ selectionText: 'word' }, false)).toEqual(['copy']);
    // The scheme is recognized in upper case too, while a mail address offers nothing to copy.
    expect(kinds({ linkURL: 'HTTPS://a.example' })).toEqual(['copy-link']);
    expect(kinds({ linkURL: 'mailto:a@example.com' })).toEqual([]);
  });

  it('shortens a long text to look up', () => {
    const items = contextMenuModel({ ...clicked, selectionText: 'x'.repeat(30) }, true);
    expect(items.at(-1)).toEqual({ kind: 'look-up', text: `${'x'.repeat(24)}…` });
  });
});
