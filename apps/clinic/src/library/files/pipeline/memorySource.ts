/*
 * Turns bytes in memory into a pipeline source, and gathers a stream back into one array. Each
 * opening gives a stream with a position of its own over the same bytes.
 */
import { joinBytes } from '#/utils/joinBytes';
import type { PipelineSource } from './runPipeline';

/** The chunks are views of the same memory. Without a `chunkSize`, there is only one. */
export const bytesToStream = (bytes: Uint8Array, { chunkSize = 0 }: { chunkSize?: number } = {}) => {
  const step = chunkSize > 0 ? chunkSize : bytes.length;
  let at = 0;
  return new ReadableStream<Uint8Array>({
    pull: (controller) => {
      // With 5 bytes and a step of 2, the pulls give 0 to 2, 2 to 4 and 4 to 5, as subarray stops
      // at the end. Empty bytes give no chunk, only the close.
      if (at < bytes.length) controller.enqueue(bytes.subarray(at, at + step));
      at += step;
      if (at >= bytes.length) controller.close();
    },
  });
};

export const memorySource = (
  bytes: Uint8Array,
  { mimeType = null, chunkSize }: { mimeType?: string | null; chunkSize?: number } = {},
): PipelineSource => ({
  sizeBytes: bytes.length,
  mimeType,
  openReadable: () => bytesToStream(bytes, { chunkSize }),
});

export const collectStream = async (stream: ReadableStream<Uint8Array>) => {
  const chunks: Uint8Array[] = [];
  const reader = stream.getReader();
  try {
    while (true) {
      const { done, value } = await reader.read();
      if (done) return joinBytes(chunks);
      chunks.push(value);
    }
  } finally {
    reader.releaseLock();
  }
};
