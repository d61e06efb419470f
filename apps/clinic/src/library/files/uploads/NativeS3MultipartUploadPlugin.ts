import { MINUTE_MS } from '@quorvelane/domain/durations';
import type { CloudUploader, UploadPart } from '#/device/transfers/Transfers';
import { abortError } from '#/utils/abortError';
import { attDebug, attDebugError, describeSignedUrl } from '../attDebug';
import { reportThrown } from '../TransferApiError';
import {
  type FileRecord,
  type TransferError,
  TransferErrorCode,
  type TransferReport,
  type TransferRequest,
  type UploadPlugin,
} from '../vocabulary';
import type { PartLedger, PartLedgerEntry } from './createNativePartLedger';
import type { UploadSource } from './createNativeUploadSource';
import type { UploadsApi } from './createTrpcUploadsApi';
import { classifyUploadError, UploadApiError } from './UploadApiError';

export type UploadTarget = { organizationId: string | null; fileId: string; contentType: string };

type Options = {
  api: UploadsApi;
  uploader: CloudUploader;
  source: UploadSource;
  ledger: PartLedger;
  mapTarget?: (file: FileRecord) => UploadTarget;
  onUploaded?: (file: FileRecord) => Promise<void>;
  /** For how long a multipart upload can be resumed: a little less than its presigned URLs are valid. */
  ledgerTtlMs?: number;
  /** How many parts of a file are sent at the same time. */
  maxParallel?: number;
  showNotification?: boolean;
  now?: () => number;
};

/** One attempt at an upload: the file's bytes, and where they belong. */
type Attempt = { target: UploadTarget; path: string; sizeBytes: number; request: TransferRequest };
/**
 * `isRefused`: the server or its storage doesn't accept this upload any more, so that it must start over. `isTooLong`:
 * something before the storage doesn't let such parts through.
 */
type Sent = { report: TransferReport; isRefused?: boolean; isTooLong?: boolean };

const LEDGER_TTL_MS = 55 * MINUTE_MS;

export const defaultMapFileToTarget = ({ id, organizationId, mimeType }: FileRecord): UploadTarget => ({
  organizationId,
  fileId: id,
  contentType: mimeType || 'application/octet-stream',
});

const refuse = (message: string): TransferReport => ({
  outcome: 'failed',
  error: { code: TransferErrorCode.NoBytes, message },
});

const stopIfAborted = ({ aborted }: AbortSignal) => {
  if (aborted) throw abortError('Upload aborted');
};

const retry = (error: TransferError): Sent => ({ report: { outcome: 'retry', error } });

const BLOCKED: TransferError = { code: TransferErrorCode.Blocked, message: 'refused on its way for its size' };

/** Judges the storage's answer to the parts. A timeout (408) or too many requests (429) don't refuse the upload. */
const toSent = ({ success, status = 0 }: { success: boolean; status?: number }): Sent => {
  if (success) return { report: 'success' };
  // The storage has said itself how long each part is.
  if (status === 413) return { report: { outcome: 'failed', error: BLOCKED }, isRefused: true, isTooLong: true };
  const isRefused = status >= 400 && status < 500 && ![408, 429].includes(status);
  // Uploads that fail with the code `Network` are retried as soon as the network is back.
  const code = isRefused ? TransferErrorCode.Storage : TransferErrorCode.Network;
  return { ...retry({ code, message: 'native uploader reported failure' }), isRefused };
};

/**
 * Sends a file to the presigned URLs that the server gives for it, a large file in parts. An interrupted upload is
 * resumed: only the missing parts are sent.
 */
export class NativeS3MultipartUploadPlugin implements UploadPlugin {
  readonly #options: Options & Required<Pick<Options, 'mapTarget' | 'now'>>;
  /** Since a larger part was refused on its way. */
  #inSmallParts = false;

  constructor(options: Options) {
    this.#options = { mapTarget: defaultMapFileToTarget, now: Date.now, ...options };
  }

  async upload(request: TransferRequest): Promise<TransferReport> {
    const { source, mapTarget, onUploaded } = this.#options;
    const { file, signal, onProgress } = request;
    stopIfAborted(signal);
    const path = await source.resolvePath(file);
    if (path === null) return refuse('no local path for the file');
    // Not the size in the file's row: that is the picker's, which may differ from the size of the copy.
    const sizeBytes = await source.size(file);
    if (!(sizeBytes > 0)) return refuse(`unusable size: ${sizeBytes}`);

    const report = await this.#send({ target: mapTarget(file), path, sizeBytes, request });
    if (report !== 'success') return report;
    onProgress(1);
    await onUploaded?.(file);
    return report;
  }

  async #send(attempt: Attempt): Promise<TransferReport> {
    try {
      return (await this.#resume(attempt)) ?? (await this.#startOver(attempt));
    } catch (error) {
      stopIfAborted(attempt.request.signal);
      attDebugError('upload-plugin', 'the attempt failed', error);
      return reportThrown(error, classifyUploadError(error, TransferErrorCode.Unknown));
    }
  }

  /** Null when there is nothing to resume. */
  async #resume(attempt: Attempt): Promise<TransferReport | null> {
    const { api, ledger, now } = this.#options;
    const { target, sizeBytes, request } = attempt;
    const entry = await ledger.get(target.fileId);
    if (!entry) return null;
    const fits =
      entry.completed.length > 0 &&
      entry.expiresAt > now() &&
      entry.sizeBytes === sizeBytes &&
      entry.contentType === target.contentType;
    if (fits) {
      const { report, isRefused } = await this.#sendParts(attempt, entry);
      if (!isRefused) return report;
    }
    const { organizationId, fileId } = target;
    await api.abort({ organizationId, fileId, uploadId: entry.uploadId, signal: request.signal }).catch(() => {
      stopIfAborted(request.signal);
    });
    await ledger.delete(fileId);
    return null;
  }

  async #startOver(attempt: Attempt): Promise<TransferReport> {
    const inSmallParts = this.#inSmallParts;
    const { report, isTooLong } = await this.#sendNew(attempt, inSmallParts);
    if (!isTooLong || inSmallParts) return report;
    this.#inSmallParts = true;
    return this.#startOver(attempt);
  }

  async #sendNew(attempt: Attempt, inSmallParts: boolean): Promise<Sent> {
    const { api, ledger, now, ledgerTtlMs = LEDGER_TTL_MS } = this.#options;
    const { organizationId, fileId, contentType } = attempt.target;
    const { sizeBytes } = attempt;
    const plan = await api.init({
      organizationId,
      fileId,
      sizeBytes,
      contentType,
      inSmallParts: inSmallParts || undefined,
    });
    if (plan.mode === 'single') {
      return this.#sendBytes(attempt, [{ number: 1, url: plan.url, start: 0, end: sizeBytes }]);
    }
    const { uploadId, key, partSize, parts } = plan;
    const expiresAt = now() + ledgerTtlMs;
    const entry = { uploadId, key, sizeBytes, contentType, partSize, parts, completed: [], expiresAt };
    await ledger.put(fileId, entry);
    return this.#sendParts(attempt, entry);
  }

  async #sendParts(attempt: Attempt, entry: PartLedgerEntry): Promise<Sent> {
    const { api, ledger } = this.#options;
    const { organizationId, fileId } = attempt.target;
    const { uploadId, partSize, completed } = entry;
    const missing = entry.parts
      .map(({ url }, index) => ({
        number: index + 1,
        url,
        start: index * partSize,
        end: Math.min((index + 1) * partSize, attempt.sizeBytes),
      }))
      .filter(({ number }) => !completed.includes(number));
    const notes: Promise<void>[] = [];
    // A part that can't be noted is only sent twice.
    const note = ({ number }: UploadPart) =>
      notes.push(
        ledger
          .complete(fileId, uploadId, number)
          .catch((error) => attDebugError('upload-plugin', 'a part was not noted', error)),
      );
    const sent = await this.#sendBytes(attempt, missing, note).finally(() => Promise.all(notes));
    if (sent.report !== 'success') return sent;
    try {
      await api.complete({ organizationId, fileId, uploadId });
    } catch (error) {
      const report = reportThrown(error, classifyUploadError(error, TransferErrorCode.Unknown));
      return { report, isRefused: error instanceof UploadApiError && error.code === 'NOT_FOUND' };
    }
    await ledger.delete(fileId);
    return sent;
  }

  async #sendBytes(
    { target: { fileId, contentType }, path, sizeBytes, request }: Attempt,
    parts: UploadPart[],
    onPartSent: (part: UploadPart) => void = () => {},
  ): Promise<Sent> {
    const { uploader, maxParallel = 2, showNotification = true } = this.#options;
    const { signal } = request;
    stopIfAborted(signal);
    if (!parts.length) return { report: 'success' };
    attDebug('upload-plugin', 'sends', { fileId, parts: parts.length, to: describeSignedUrl(parts[0]?.url ?? '') });
    const bytes = parts.reduce((sum, { start, end }) => sum + end - start, 0);
    // Parts that arrived in earlier attempts count, too.
    const onProgress = (fraction: number) => request.onProgress(1 - (bytes * (1 - fraction)) / sizeBytes);
    let cancelled: Promise<void> | undefined;
    const cancel = () => {
      cancelled = uploader.cancelUpload(fileId).catch(() => {});
    };
    signal.addEventListener('abort', cancel);
    const sent = await uploader
      .startUpload(fileId, path, parts, { contentType, maxParallel, showNotification, onProgress, onPartSent })
      .then(toSent, (error): Sent => retry(classifyUploadError(error, TransferErrorCode.Storage)));
    signal.removeEventListener('abort', cancel);
    await cancelled;
    stopIfAborted(signal);
    return sent;
  }
}
