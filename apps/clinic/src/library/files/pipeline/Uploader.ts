/*
 * Runs a collection's upload stages over a file, checks the result against the collection's limits
 * and hands the patched record to the plugin. The limits come after the stages, so they judge the
 * size and type as the stages left them. A refusal is returned as a failed outcome, while an error
 * thrown by a stage or the plugin rejects. What is returned carries the patch even after a
 * refusal, so the findings of the stages aren't lost.
 */
import type { CollectionConfig } from '../CollectionConfig';
import { toTransferReport } from '../transferRules';
import {
  type FileRecord,
  type TransferError,
  TransferErrorCode,
  type TransferOutcome,
  type TransferRequest,
} from '../vocabulary';
import { type PipelineSource, runPipeline } from './runPipeline';

export type RunRequest = Omit<TransferRequest, 'collection'> & { source: PipelineSource | null };
export type RunResult = { outcome: TransferOutcome; error?: TransferError; filePatch: Partial<FileRecord> };

const isAccepted = (mimeType: string, allowlist: readonly string[]) =>
  allowlist.some((entry) => (entry.endsWith('/*') ? mimeType.startsWith(entry.slice(0, -1)) : mimeType === entry));

const checkLimits = (
  { sizeBytes, mimeType }: FileRecord,
  { id, sizeLimitBytes, mimeAllowlist }: CollectionConfig,
): TransferError | undefined => {
  // Null on either side skips this check, and a file of exactly the limit passes.
  if (sizeLimitBytes !== null && sizeBytes !== null && sizeBytes > sizeLimitBytes) {
    const message = `${sizeBytes} bytes exceeds the ${sizeLimitBytes} limit for ${id}`;
    return { code: TransferErrorCode.TooLarge, message };
  }
  // An unknown type passes, as does every type where the list is absent or empty.
  if (mimeType && mimeAllowlist?.length && !isAccepted(mimeType, mimeAllowlist)) {
    return { code: TransferErrorCode.UnsupportedType, message: `${mimeType} is not accepted by ${id}` };
  }
};

/** One attempt at an upload: the collection's stages read the file, then the collection's plugin sends it. */
export class Uploader {
  constructor(private readonly config: CollectionConfig) {}

  async execute({ file, source, signal, onProgress }: RunRequest): Promise<RunResult> {
    const { id: collection, pipeline, uploadPlugin } = this.config;
    const filePatch = await runPipeline(pipeline.upload, file, source, signal);
    const patchedFile = { ...file, ...filePatch };
    const error = checkLimits(patchedFile, this.config);
    if (error) return { outcome: 'failed', error, filePatch };
    const report = await uploadPlugin.upload({ file: patchedFile, collection, signal, onProgress });
    return { ...toTransferReport(report), filePatch };
  }
}
