/*
 * Builds a pipeline stage that feeds the source to a hasher chunk by chunk and leaves the hex
 * digest in the patch, so the stage itself never gathers the whole file.
 */
import { abortError } from '#/utils/abortError';
import { type PipelineStage, sourceOf } from './runPipeline';
import { Sha256Hasher } from './Sha256Hasher';

export type Hasher = { update(bytes: Uint8Array): void; digestHex(): string };

/** Adds the hash of the file's bytes; with `force`, also where a hash is known. */
export const createHashStage = ({
  hasher = () => new Sha256Hasher(),
  force = false,
}: {
  hasher?: () => Hasher;
  force?: boolean;
} = {}): PipelineStage => ({
  name: 'hash',
  run: async (context) => {
    // Returning before the source is asked for lets a file with a known hash pass without one.
    if (context.file.contentHash && !force) return;
    const hash = hasher();
    const reader = sourceOf(context, 'hash').openReadable().getReader();
    try {
      while (true) {
        // Checked before each read: an abort takes effect between chunks and doesn't interrupt a
        // read that is pending.
        if (context.signal.aborted) throw abortError('hash stage aborted');
        const { done, value } = await reader.read();
        if (done) break;
        if (value.length) hash.update(value);
      }
    } finally {
      reader.releaseLock();
    }
    context.patch.contentHash = hash.digestHex();
  },
});
