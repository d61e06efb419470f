/** As much of a file's start as tells its type. */
export const HEAD_BYTES = 1024;

/** `?` stands for any sign. */
const STARTS: readonly (readonly [type: string, start: string])[] = [
  ['image/jpeg', '\xff\xd8\xff'],
  ['image/png', '\x89PNG\r\n\x1a\n'],
  ['image/gif', 'GIF8'],
  ['image/webp', 'RIFF????WEBP'],
  ['image/avif', '????ftypavif'],
  ['image/bmp', 'BM'],
];

export const SHOWN_TYPES: readonly string[] = ['application/pdf', ...STARTS.map(([type]) => type)];

/**
 * The type of a file that a browser may show in a tab; null for all others. It goes by the content alone: a page or an
 * SVG picture that passes for a photo would run with the user's session.
 */
export const shownTypeOf = (head: Uint8Array): string | null => {
  const text = String.fromCharCode(...head);
  const begins = (start: string) => [...start].every((sign, at) => sign === '?' || sign === text[at]);
  const picture = STARTS.find(([, start]) => begins(start));
  if (picture) return picture[0];
  // Some scanners write a few lines of their own before it.
  return text.includes('%PDF-') ? 'application/pdf' : null;
};
