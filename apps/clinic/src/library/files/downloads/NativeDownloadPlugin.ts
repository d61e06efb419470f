/*
 * Fetches one file to the device through the system's background downloader. A running task with
 * the file's id is followed first; failing that, a complete file on the device ends the matter,
 * and otherwise a URL is signed and a new task started. New and surviving tasks are followed in
 * the same way, and success runs through one last step. Failures come back as reports that say
 * whether to retry, while an abort rejects.
 */
import type { FileSystem } from '#/device/files/UserFiles';
import type { BackgroundDownloader, DownloadTask } from '#/device/transfers/Transfers';
import { abortError } from '#/utils/abortError';
import { attDebug, describeSignedUrl } from '../attDebug';
import { isStorageFullError } from '../classifyStorageError';
import { manifestKey } from '../manifestKey';
import { classifyApiError, reportThrown } from '../TransferApiError';
import {
  type DownloadPlugin,
  type FileRecord,
  TransferErrorCode,
  type TransferReport,
  type TransferRequest,
} from '../vocabulary';
import type { DownloadsApi } from './createTrpcDownloadsApi';

export type DownloadTarget = { organizationId: string | null; fileId: string };

type Options = {
  api: DownloadsApi;
  downloader: BackgroundDownloader;
  /** Where downloaded files are stored. */
  files: Pick<FileSystem, 'stat' | 'path'>;
  /**
   * Changes only what the server is asked to sign. The task's id and the destination still come
   * from the file itself.
   */
  mapTarget?: (file: FileRecord) => DownloadTarget;
  onDownloaded?: (file: FileRecord) => Promise<void>;
};

export const defaultMapFileToDownloadTarget = ({ id, organizationId }: FileRecord): DownloadTarget => ({
  organizationId,
  fileId: id,
});

const stopIfAborted = ({ aborted }: AbortSignal) => {
  if (aborted) throw abortError('Download aborted');
};

/** Downloads a file, or waits for a download of it that went on while the application was closed. */
export class NativeDownloadPlugin implements DownloadPlugin {
  readonly #options: Options;

  constructor(options: Options) {
    this.#options = options;
  }

  async download(request: TransferRequest): Promise<TransferReport> {
    const { api, downloader, files, mapTarget = defaultMapFileToDownloadTarget } = this.#options;
    const { file, collection, signal } = request;
    stopIfAborted(signal);
    // The file's id doubles as the task's id, which is how a later run of the application finds
    // the download again. This comes before the look at the file, so that no file is judged while
    // its task still runs.
    const surviving = (await downloader.getExistingDownloadTasks()).find(({ id }) => id === file.id);
    if (surviving) return this.#follow(surviving, request);
    if (await this.#isPresent(file)) return this.#finish(request);

    let url: string;
    try {
      ({ url } = await api.sign({ ...mapTarget(file), signal }));
    } catch (error) {
      // An abort during the call also ends up here. It has to reject as an abort, not be reported
      // as a failed transfer.
      stopIfAborted(signal);
      return reportThrown(error, classifyApiError(error, TransferErrorCode.Unknown));
    }
    stopIfAborted(signal);
    attDebug('download-plugin', 'begins', { fileId: file.id, from: describeSignedUrl(url) });
    const task = downloader.createDownloadTask({
      id: file.id,
      url,
      destination: files.path(manifestKey(file.collection, file.id)),
      metadata: { fileId: file.id, collection },
    });
    // Following comes before starting: `#follow` attaches its listeners before it first awaits, so
    // no event of the new task is missed.
    const report = this.#follow(task, request);
    task.start();
    return report;
  }

  /**
   * A failing `stat` counts as no file, and an empty file is never present. With an unknown size
   * any bytes will do; otherwise the size must match: 10 of 10 is present, 9 of 10 is downloaded
   * again.
   */
  async #isPresent({ collection, id, sizeBytes }: FileRecord) {
    const size = (await this.#options.files.stat(manifestKey(collection, id)).catch(() => null))?.size ?? 0;
    return size > 0 && (sizeBytes === null || size === Number(sizeBytes));
  }

  async #follow(task: DownloadTask, request: TransferRequest): Promise<TransferReport> {
    const { signal, onProgress } = request;
    // Declared outside the promise so that `finally` can remove the very function that was
    // registered.
    let stop = () => {};
    const failure = await new Promise<string | null>((resolve, reject) => {
      // Rejects only once the task has stopped: until then, the next attempt would take it for a surviving download.
      stop = () =>
        void task
          .stop()
          .catch(() => {})
          .then(() => reject(abortError('Download aborted')));
      // Tells the system that the task is dealt with, even after an abort. The result is dropped
      // then, because the promise must wait for `stop` to reject it.
      const end = (result: string | null) => {
        this.#options.downloader.completeHandler(task.id);
        if (!signal.aborted) resolve(result);
      };
      // A signal that was aborted while the surviving tasks were looked up fires no further event,
      // so the task is stopped directly.
      if (signal.aborted) stop();
      else signal.addEventListener('abort', stop, { once: true });
      task
        .progress(({ bytesDownloaded, bytesTotal }) => onProgress(bytesTotal > 0 ? bytesDownloaded / bytesTotal : null))
        .done(() => end(null))
        .error(({ error }) => end(error));
    }).finally(() => signal.removeEventListener('abort', stop));
    if (failure === null) return this.#finish(request);
    return isStorageFullError(failure)
      ? { outcome: 'failed', error: { code: TransferErrorCode.DeviceStorageFull, message: failure } }
      : { outcome: 'retry', error: { code: TransferErrorCode.Network, message: failure } };
  }

  /**
   * Also runs for a file that was already there. `onDownloaded` is awaited before progress reaches
   * 1, and if it throws, the download rejects instead of succeeding.
   */
  async #finish({ file, onProgress }: TransferRequest): Promise<TransferReport> {
    await this.#options.onDownloaded?.(file);
    onProgress(1);
    return 'success';
  }
}
