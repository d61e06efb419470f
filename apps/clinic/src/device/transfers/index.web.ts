import { abortError } from '#/utils/abortError';
import { readPlace, writePlace } from '../files/blobPlaces';
import { makeDownloadTask } from './makeDownloadTask';
import { sendParts } from './sendParts';
import type { BackgroundDownloader, OngoingNotifications } from './Transfers';

export type * from './Transfers';

type Request = {
  method: 'GET' | 'PUT';
  url: string;
  headers: Record<string, string>;
  signal: AbortSignal;
  body?: Blob;
  onProgress: (event: ProgressEvent) => void;
};

/** `fetch` says nothing of how far an upload is. */
const send = ({ method, url, headers, signal, body, onProgress }: Request) =>
  new Promise<XMLHttpRequest>((resolve, reject) => {
    if (signal.aborted) return reject(abortError());
    const request = new XMLHttpRequest();
    const stop = () => request.abort();
    signal.addEventListener('abort', stop, { once: true });
    request.open(method, url);
    request.responseType = 'blob';
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    (body ? request.upload : request).onprogress = onProgress;
    request.onload = () => resolve(request);
    request.onerror = () => reject(new Error('The line was cut'));
    request.onabort = () => reject(abortError());
    request.onloadend = () => signal.removeEventListener('abort', stop);
    request.send(body);
  });

export const cloudUploader = sendParts({
  open: readPlace,
  put: async (file, { url, start, end }, { contentType, signal, onSent }) => {
    const { status } = await send({
      method: 'PUT',
      url,
      headers: { 'content-type': contentType },
      signal,
      body: file.slice(start, end),
      onProgress: ({ loaded }) => onSent(loaded),
    });
    return status;
  },
});

export const backgroundDownloader: BackgroundDownloader = {
  createDownloadTask: ({ id, url, destination, headers = {} }) =>
    makeDownloadTask(id, async (signal, onProgress) => {
      const { status, response } = await send({
        method: 'GET',
        url,
        headers,
        signal,
        onProgress: ({ loaded, total }) => onProgress({ bytesDownloaded: loaded, bytesTotal: total }),
      });
      if (status !== 200) throw new Error(`The storage answered ${status}`);
      await writePlace(destination, response);
    }),
  // Downloads end with their page.
  getExistingDownloadTasks: async () => [],
  completeHandler: () => {},
};

const UNSUPPORTED = { ok: false, reason: 'unsupported' };

/** Pages show their own progress. */
export const ongoingNotifications: OngoingNotifications = {
  isSupported: false,
  drawSoon: () => () => {},
  start: async () => UNSUPPORTED,
  update: async () => UNSUPPORTED,
  stop: async () => {},
  isActive: async () => false,
  createChannel: async () => {},
  readPermission: async () => ({ granted: false, canAskAgain: false }),
  requestPermission: async () => ({ granted: false }),
};
