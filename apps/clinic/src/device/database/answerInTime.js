/** Longer than on the slowest line. */
const LIMIT_MS = 20_000;

/**
 * After each upload, the engine asks the server for a checkpoint, and waits for as long as the browser or phone does. On
 * a connection that died silently those are minutes, in which nothing is sent, and nothing of others arrives. The
 * engine's worker loads this, too.
 *
 * @param {(address: string, request: RequestInit) => Promise<Response>} fetch
 * @returns {typeof fetch}
 */
export const answerInTime = (fetch) => (address, request) => {
  if (!String(address).includes('/write-checkpoint2.json')) return fetch(address, request);
  const late = new AbortController();
  setTimeout(() => late.abort(), LIMIT_MS);
  // With its cache, Chromium would keep the next request back for as long, to reuse an answer to this one.
  return fetch(address, { ...request, cache: 'no-store', signal: late.signal });
};
