/** Keeps `:hover` from matching while the page is marked with `data-slid`, without giving any rule more weight. */
export const quietHover = {
  postcssPlugin: 'quiet-hover',
  Rule(rule: { selector: string }) {
    const quiet = rule.selector.replace(/:hover(?!:where|-)/g, ':hover:where(:root:not([data-slid]) *)');
    if (quiet !== rule.selector) rule.selector = quiet;
  },
};
