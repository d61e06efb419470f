/**
 * Drops all slashes at the end: 'a/b//' becomes 'a/b'.
 */
export const withoutEndSlashes = (url: string) => url.replace(/\/+$/, '');
