import { isShown } from './isShown.ts';

/** A stranger's word, which becomes a header. */
export const toContentType = (given: string | null | undefined): string =>
  given && /^[\w.+-]+\/[\w.+-]+$/.test(given) ? given : 'application/octet-stream';

/** With these no file that somebody sent runs as one of our own pages. */
export const fileHeaders = (contentType: string): Record<string, string> => ({
  'content-type': contentType,
  'x-content-type-options': 'nosniff',
  'content-security-policy': "default-src 'none'; sandbox",
  ...(!isShown(contentType) && { 'content-disposition': 'attachment' }),
});
