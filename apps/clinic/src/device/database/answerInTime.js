/** Longer than on the slowest line. */
const LIMIT_MS = 20_000;
/** The server says something on each stream every 20 seconds. A long message comes in many parts. */
const SILENCE_MS = 60_000;

/**
 * After each upload, the engine asks the server for a checkpoint, and waits for as long as the browser or phone does. So
 * it does for what comes on the stream over HTTP. On a connection that died silently those are minutes, in which nothing
 * is sent, and nothing of others arrives. The engine's worker loads this, too.
 *
 * @param {(address: string, request: RequestInit) => Promise<Response>} fetch
 * @returns {typeof fetch}
 */
export const answerInTime = (fetch) => async (address, request) => {
  const isStream = String(address).endsWith('/sync/stream');
  if (!isStream && !String(address).includes('/write-checkpoint2.json')) return fetch(address, request);
  const late = new AbortController();
  const giveUp = () => late.abort();
  request.signal?.addEventListener('abort', giveUp);
  const timer = setTimeout(giveUp, isStream ? SILENCE_MS : LIMIT_MS);
  // With its cache, Chromium would keep the next request back for as long, to reuse an answer to this one.
  const response = await fetch(address, { ...request, cache: 'no-store', signal: late.signal });
  const { body } = response;
  if (!isStream || !body) return response;
  clearTimeout(timer);
  const getReader = body.getReader.bind(body);
  body.getReader = () => {
    const reader = getReader();
    const read = reader.read.bind(reader);
    // Only while the engine waits: it may take longer to store what has come.
    reader.read = () => {
      const silence = setTimeout(() => reader.cancel(), SILENCE_MS);
      return read().finally(() => clearTimeout(silence));
    };
    return reader;
  };
  return response;
};
