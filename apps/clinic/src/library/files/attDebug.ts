import { parseUrl } from '#/utils/parseUrl';

/** A developer sets `__ATTACHMENTS_DEBUG__ = true` in the console to see what becomes of files. */
export const isAttachmentsDebugEnabled = (): boolean =>
  (globalThis as { __ATTACHMENTS_DEBUG__?: boolean }).__ATTACHMENTS_DEBUG__ === true;

export const attDebug = (category: string, message: string, details?: Record<string, unknown>) => {
  if (isAttachmentsDebugEnabled()) console.debug(`[att:${category}] ${message}`, details ?? '');
};

const describeError = (error: unknown) => {
  if (!(error instanceof Error)) return { value: String(error) };
  const { code, data, retryable } = error as { code?: unknown; data?: { code?: unknown }; retryable?: unknown };
  const cause = error.cause instanceof Error ? error.cause.message : undefined;
  return { name: error.name, message: error.message, code: code ?? data?.code, retryable, cause };
};

export const attDebugError = (category: string, message: string, error: unknown) => {
  if (isAttachmentsDebugEnabled()) console.warn(`[att:${category}] ${message}`, describeError(error));
};

/** Describes a presigned URL without its query: whoever knows the whole URL may read or write the file. */
export const describeSignedUrl = (url: string) => {
  const parsed = parseUrl(url);
  if (!parsed) return { unparseable: url.slice(0, 40) };
  return { origin: parsed.origin, path: parsed.pathname, query: parsed.search !== '' };
};
