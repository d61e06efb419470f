/*
 * Sends one file in parts over several parallel lanes, which all take their next part from one
 * shared queue. The uploader itself neither opens nor sends: it counts bytes, keeps the first
 * refusing status and turns failures into a result. Each upload stays in a shared map while it
 * runs, so that a cancel can abort it and wait for its end.
 */
import type { CloudUploader, UploadPart } from './Transfers';

/** Resolves with the status of the answer. */
type Put<File> = (
  file: File,
  part: UploadPart,
  options: { contentType: string; signal: AbortSignal; onSent: (bytes: number) => void },
) => Promise<number>;

/**
 * An uploader over whatever opens files and sends bytes. After a part has failed no other begins, but those under way
 * still arrive: over a slow line, each has cost minutes.
 */
export const sendParts = <File>({
  open,
  put,
}: {
  open: (path: string) => Promise<File>;
  put: Put<File>;
}): CloudUploader => {
  const running = new Map<string, { stop: AbortController; ended: Promise<unknown> }>();

  return {
    startUpload: async (id, path, parts, { contentType, maxParallel, onProgress, onPartSent }) => {
      const stop = new AbortController();
      const upload = async () => {
        const file = await open(path);
        const total = parts.reduce((sum, part) => sum + part.end - part.start, 0);
        // Holds each part's latest running count, not its increments. With parts of 5 and 3 bytes,
        // counts of 5 and 1 give 6 / 8 = 0.75.
        const sent = new Map<number, number>();
        const waiting = [...parts];
        let refusal: number | undefined;

        const sendNext = async (): Promise<void> => {
          const part = waiting.shift();
          // Also covers a cancel that came while the file was being opened: no part is sent then.
          if (!part || stop.signal.aborted) return;
          const onSent = (bytes: number) => {
            sent.set(part.number, bytes);
            const now = [...sent.values()].reduce((sum, count) => sum + count, 0);
            onProgress(total ? now / total : 1);
          };
          const status = await put(file, part, { contentType, signal: stop.signal, onSent });
          if (status < 200 || status > 299) {
            refusal ??= status;
            throw new Error(`The storage answered ${status}`);
          }
          onPartSent(part);
          return sendNext();
        };

        const lanes = Array.from({ length: Math.max(1, maxParallel) }, () =>
          sendNext().catch(() => {
            // Emptying the shared queue ends the other lanes once their current part is through.
            // Catching here lets `Promise.all` wait for them.
            waiting.length = 0;
            return 'failed' as const;
          }),
        );
        // An aborted lane may end without an error, so the signal is asked too.
        const hasFailed = (await Promise.all(lanes)).includes('failed') || stop.signal.aborted;
        return { success: !hasFailed, ...(refusal !== undefined && { status: refusal }) };
      };
      const result = upload();
      const ended = result.catch(() => {});
      running.set(id, { stop, ended });
      try {
        return await result;
      } finally {
        // A later upload with the same id may have replaced the entry, which must then stay.
        if (running.get(id)?.ended === ended) running.delete(id);
      }
    },

    cancelUpload: async (id) => {
      const upload = running.get(id);
      upload?.stop.abort();
      await upload?.ended;
    },
  };
};
