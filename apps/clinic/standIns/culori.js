/**
 * Stands for the package of that name in browsers. Uniwind wants to write every colour as #rrggbb, as phones need
 * them; a browser takes colours as they are, and 30 kB less.
 */
export const parse = () => undefined;
