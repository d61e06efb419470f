/** A failed request to the helpdesk. */
export class SupportError extends Error {
  override name = 'SupportError';
}

export class SupportRateLimitError extends SupportError {
  override name = 'SupportRateLimitError';

  constructor(readonly retryAfterMs: number | null) {
    super('Rate limited by Libredesk');
  }
}

/** Nobody is signed in, or the server gives no session at present. */
export class SupportUnavailableError extends SupportError {
  override name = 'SupportUnavailableError';

  constructor(message = 'Support is unavailable: no session') {
    super(message);
  }
}

export class SupportRequestError extends SupportError {
  override name = 'SupportRequestError';

  constructor(
    readonly operation: string,
    /** The HTTP status; 0 when no answer came. */
    readonly status: number,
    detail?: string,
  ) {
    super(`Failed ${operation}: HTTP ${status}${detail ? ` — ${detail}` : ''}`);
  }
}

/** Whether the same request may succeed later. */
export const isRetryableSupportError = (error: unknown): boolean => {
  if (error instanceof SupportRateLimitError) return true;
  return error instanceof SupportRequestError && (error.status === 0 || error.status === 408 || error.status >= 500);
};
