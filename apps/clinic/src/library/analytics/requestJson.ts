const REQUEST_TIMEOUT_MS = 10_000;

/** Thrown when the service answers with an error status. */
export class RefusedRequest extends Error {
  constructor(readonly status: number) {
    super(`The service answered with status ${status}`);
  }
}

/** Sends a GET request, or a POST request where there is a body. */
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
