const REQUEST_TIMEOUT_MS = 10_000;

/** The service has answered, and did not take the request. */
export class RefusedRequest extends Error {
  constructor(readonly status: number) {
    super(`The service answered with status ${status}`);
  }
}

/** Asks by GET, or by POST where there is something to say. */
export const requestJson = async (url: string, body?: object): Promise<unknown> => {
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), REQUEST_TIMEOUT_MS);
  try {
    const response = await fetch(url, {
      signal: limit.signal,
      credentials: 'omit',
      // The address of a screen names patients and holds what was searched for.
      referrerPolicy: 'no-referrer',
      ...(body && { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(body) }),
    });
    if (!response.ok) throw new RefusedRequest(response.status);
    return await response.json();
  } finally {
    clearTimeout(timer);
  }
};
