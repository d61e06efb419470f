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
