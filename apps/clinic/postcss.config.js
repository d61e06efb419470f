/*
 * Styles for older browsers, where Tailwind and Uniwind write them only for newer ones. What has just another form
 * there, the build translates for those that `browserslist` names in package.json.
 */

/** Below Chrome 118, "dark:" would do nothing. Within a dark part of a page stands no light one. */
const withoutScopes = (scope) => scope.replaceWith(scope.nodes);

const MIXED = /^color-mix\(in oklab, var\((--[\w-]+)\) (\d+)(?:\.0)?%, transparent\)$/;

/**
 * Below Chrome 111, a colour like that of `bg-primary-600/15` would be missing: it becomes a variable of both themes.
 * That has the palette's colour, also where the clinic has chosen another.
 */
const withMixedColors = (root) => {
  const mixed = {};
  root.walkDecls(({ prop, value, parent }) => {
    const [, color, percent] = MIXED.exec(value) ?? [];
    const plain = parent.parent.nodes?.find((node) => node.prop === prop && node.value.includes('unset'));
    if (!color || !plain) return;
    plain.value = `var(${color}-${percent})`;
    mixed[color] = new Set([...(mixed[color] ?? []), percent]);
  });
  root.walkDecls(/^--color-/, (decl) => {
    if (!decl.value.startsWith('#')) return;
    for (const percent of mixed[decl.prop] ?? []) {
      const alpha = Math.round(percent * 2.55)
        .toString(16)
        .padStart(2, '0');
      decl.cloneAfter({ prop: `${decl.prop}-${percent}`, value: decl.value + alpha });
    }
  });
};

module.exports = {
  plugins: [{ postcssPlugin: 'older-browsers', AtRule: { scope: withoutScopes }, OnceExit: withMixedColors }],
};
