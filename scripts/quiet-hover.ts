/**
 * Adds a condition to every `:hover` rule: it doesn't apply while an element has moved under the resting pointer, which
 * `data-slid` marks. `:where` keeps the specificity of the rules.
 */
export const quietHover = {
  postcssPlugin: 'quiet-hover',
  Rule(rule: { selector: string }) {
    const quiet = rule.selector.replace(/:hover(?!:where|-)/g, ':hover:where(:root:not([data-slid]) *)');
    if (quiet !== rule.selector) rule.selector = quiet;
  },
};
