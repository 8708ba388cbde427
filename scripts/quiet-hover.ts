/** Keeps `:hover` from matching while the page has `data-slid`, without changing the specificity of any rule. */
export const quietHover = {
  postcssPlugin: 'quiet-hover',
  Rule(rule: { selector: string }) {
    const quiet = rule.selector.replace(/:hover(?!:where|-)/g, ':hover:where(:root:not([data-slid]) *)');
    if (quiet !== rule.selector) rule.selector = quiet;
  },
};
