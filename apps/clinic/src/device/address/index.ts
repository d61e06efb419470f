/** Shows a path in the browser's address bar; a phone has none. */
export const showAddress = (_path: string) => {};
