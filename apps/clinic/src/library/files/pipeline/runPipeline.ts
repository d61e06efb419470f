/*
 * Runs stages one after another over one shared context. Stages write their findings to the patch,
 * which later stages can read and the caller gets at the end. The first stage that throws ends the
 * run, and its error reaches the caller instead of the patch.
 */
import { abortError } from '#/utils/abortError';
import type { FileRecord } from '../vocabulary';

export type PipelineSource = {
  sizeBytes: number;
  mimeType: string | null;
  /** A new stream each time, from the first byte. */
  openReadable(): ReadableStream<Uint8Array>;
};

export type PipelineContext = {
  file: FileRecord;
  source: PipelineSource | null;
  signal: AbortSignal;
  /** What the stages have found out about the file so far. */
  patch: Partial<FileRecord>;
};

export type PipelineStage = { name: string; run(context: PipelineContext): Promise<void> };

export const runPipeline = async (
  stages: readonly PipelineStage[],
  file: FileRecord,
  source: PipelineSource | null,
  signal: AbortSignal,
): Promise<Partial<FileRecord>> => {
  const context: PipelineContext = { file, source, signal, patch: {} };
  for (const stage of stages) {
    // Looked at between stages only, so a long stage has to watch the signal itself.
    if (signal.aborted) throw abortError(`pipeline aborted before stage "${stage.name}"`);
    await stage.run(context);
  }
  return context.patch;
};

export const sourceOf = ({ source }: PipelineContext, stage: string): PipelineSource => {
  // Checked when a stage asks, so stages that need no bytes can run without a source.
  if (!source) throw new Error(`[attachment-core] ${stage} stage requires a pipeline source (got none)`);
  return source;
};
