import { pause } from '#/utils/pause';

/** How long reading the device's own copy may take before the server is asked, too. */
const REMOTE_START_DELAY_MS = 1500;

export type DisplaySource = { uri: string; isRemote: boolean };

type Options = {
  readLocal: () => Promise<string>;
  /** Null where the server can't be asked, as offline. */
  readRemote: ((signal: AbortSignal) => Promise<string>) | null;
  signal?: AbortSignal;
  remoteAfterMs?: number;
  delay?: (ms: number) => Promise<void>;
};

/**
 * The copy on this device, or the server's, whichever is there first. The server is asked only when there is no copy,
 * or when the device takes long to read it.
 */
export const resolveDisplaySource = async ({
  readLocal,
  readRemote,
  signal,
  remoteAfterMs = REMOTE_START_DELAY_MS,
  delay = pause,
}: Options): Promise<DisplaySource> => {
  const local = readLocal().then((uri) => ({ uri, isRemote: false }));
  if (!readRemote) return local;
  const early = await Promise.race([local.catch(() => null), delay(remoteAfterMs)]);
  if (early) return early;

  const over = new AbortController();
  const end = () => over.abort();
  if (signal?.aborted) end();
  signal?.addEventListener('abort', end);
  const remote = readRemote(over.signal).then((uri) => ({ uri, isRemote: true }));
  try {
    // If both fail, the server's error is the one that says why.
    return await Promise.any([local, remote]).catch(() => remote);
  } finally {
    signal?.removeEventListener('abort', end);
    end();
  }
};
