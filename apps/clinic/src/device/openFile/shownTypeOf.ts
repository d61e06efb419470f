import { pictureTypeOf } from '#/utils/pictureTypeOf';

/** How many of a file's first bytes `shownTypeOf` needs. */
export const HEAD_BYTES = 1024;

/** Types of files in which no script can run. */
export const SHOWN_TYPES: readonly string[] = [
  'application/pdf',
  'image/jpeg',
  'image/png',
  'image/gif',
  'image/webp',
  'image/avif',
  'image/bmp',
];

/**
 * The type of a file that a browser may show in a tab; null for all others. It goes by the content alone: a page or an
 * SVG picture that passes for a photo would run with the user's session.
 */
export const shownTypeOf = (head: Uint8Array): string | null => {
  const picture = pictureTypeOf(head);
  if (picture) return SHOWN_TYPES.includes(picture) ? picture : null;
  // Some scanners write a few lines of their own before it.
  return String.fromCharCode(...head).includes('%PDF-') ? 'application/pdf' : null;
};
