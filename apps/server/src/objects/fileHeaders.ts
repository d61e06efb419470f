import { isShown } from './isShown.ts';

/** The content type that somebody has named for a file, if it is fit for a header. */
export const toContentType = (given: string | null | undefined): string =>
  given && /^[\w.+-]+\/[\w.+-]+$/.test(given) ? given : 'application/octet-stream';

/** Headers with which no uploaded file runs as one of our own pages. */
export const fileHeaders = (contentType: string): Record<string, string> => ({
  'content-type': contentType,
  'x-content-type-options': 'nosniff',
  'content-security-policy': "default-src 'none'; sandbox",
  ...(!isShown(contentType) && { 'content-disposition': 'attachment' }),
});
