/*
 * Carries downloads and uploads with `fetch` and tells their outcome by events rather than by
 * return values. `download` and `upload` each hand `carry` a request and a function that turns a
 * good response into the fields of the Complete event. `carry` keeps an `AbortController` in
 * `running` under the request's id, which is how `stop` reaches it.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { absent, constants, type Host, type Members, silent } from './host.ts';

type Request = { id: string; url: string; headers?: Record<string, string> };
type Download = Request & { destination: string };
type Upload = Request & { source: string; method: string; mimeType?: string };

/** The error code where there is no HTTP status. */
const NO_ANSWER = -1;

/**
 * The system's transfers in the background, which carry photos and papers. They would outlive the application; here
 * they end with its process, as on a phone that is switched off.
 */
export const transferModules = (host: Host): Record<string, Members> => {
  const running = new Map<string, AbortController>();

  /** Sends a request, and emits the events of its kind. */
  const carry = async (kind: 'download' | 'upload', { id, url, headers }: Request, init: RequestInit, done: Done) => {
    const stop = new AbortController();
    // Registered before the first await, so a stop that directly follows the start finds it.
    running.set(id, stop);
    try {
      // Thrown inside the `try`, so a missing network ends like a failed `fetch`: a Failed event
      // with -1.
      if (!host.hasNetwork) throw new Error('Unable to resolve host');
      const answer = await fetch(host.reach(url), {
        ...init,
        headers: { ...headers, ...init.headers },
        signal: stop.signal,
      });
      // `done` is awaited before the event goes out, so an error in it becomes a Failed event and
      // no Complete is sent. A status such as 404 is passed on as the error code.
      if (answer.ok) host.emit(`${kind}Complete`, { id, ...(await done(answer)) });
      else host.emit(`${kind}Failed`, { id, error: `HTTP error: ${answer.status}`, errorCode: answer.status });
    } catch (error) {
      // A transfer that was stopped ends without any event.
      if (!stop.signal.aborted) host.emit(`${kind}Failed`, { id, error: String(error), errorCode: NO_ANSWER });
    } finally {
      running.delete(id);
    }
  };
  type Done = (answer: Response) => Promise<object>;

  const download = (request: Download) =>
    void carry('download', request, {}, async (answer) => {
      const { id, destination } = request;
      const bytes = Buffer.from(await answer.arrayBuffer());
      const sizes = { bytesDownloaded: bytes.length, bytesTotal: bytes.length };
      // Sent only once the whole body has arrived, so the expected size is the real one and a
      // single progress event covers it all.
      host.emit('downloadBegin', { id, expectedBytes: bytes.length, headers: {} });
      if (!existsSync(dirname(destination))) throw new Error(`There is no folder for ${destination}`);
      // Written before `carry` emits `downloadComplete`, so a listener finds the file in place.
      writeFileSync(destination, bytes);
      host.emit('downloadProgress', [{ id, ...sizes }]);
      return { location: destination, ...sizes };
    });

  const upload = ({ source, method, mimeType, ...request }: Upload) => {
    const body = readFileSync(source);
    host.emit('uploadBegin', { id: request.id, expectedBytes: body.length });
    // `carry` spreads these after the request's own headers, so this type wins over a
    // `content-type` given there.
    const headers: Record<string, string> = mimeType ? { 'content-type': mimeType } : {};
    void carry('upload', request, { method, body, headers }, async (answer) => ({
      responseCode: answer.status,
      responseBody: await answer.text(),
      bytesUploaded: body.length,
      bytesTotal: body.length,
    }));
  };

  // Stopping an id that is unknown or has finished resolves and does nothing.
  const stop = async (id: string) => running.get(id)?.abort();
  return {
    RNBackgroundDownloader: {
      ...constants({
        documents: host.folder,
        TaskRunning: 0,
        TaskSuspended: 1,
        TaskCanceling: 2,
        TaskCompleted: 3,
      }),
      download,
      upload,
      stopTask: stop,
      stopUploadTask: stop,
      // Nothing is left over to take up again, since transfers end with the process.
      getExistingDownloadTasks: async () => [],
      getExistingUploadTasks: async () => [],
      completeHandler: async () => {},
      ...absent('documents'),
      ...silent(
        'setMaxParallelDownloads',
        'setAllowsCellularAccess',
        'setLogsEnabled',
        'setNotificationGroupingConfig',
      ),
      // The library looks whether these are there, and then goes without them.
      onDownloadBegin: undefined,
      onUploadBegin: undefined,
    },
  };
};
