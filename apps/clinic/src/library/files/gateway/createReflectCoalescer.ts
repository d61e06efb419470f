import { makeMutex } from '@quorvelane/domain/makeMutex';
import type { UploadStatus } from './toUploadStatus';

/** The upload status that a file's rows should get. */
export type UploadIntent = { status: UploadStatus; error: string | null; numRetries: number };

type Timer = ReturnType<typeof setTimeout>;

export type ReflectCoalescerOptions = {
  delayMs: number;
  write: (fileId: string, intent: UploadIntent) => Promise<void>;
  onError?: (error: unknown) => void;
  setTimer?: (callback: () => void, ms: number) => Timer;
  clearTimer?: (timer: Timer) => void;
};

const isSameIntent = (one: UploadIntent | undefined, other: UploadIntent) =>
  one?.status === other.status && one.error === other.error && one.numRetries === other.numRetries;

/**
 * Coalesces an upload's quick changes of status: of those within `delayMs`, only the last is written. A final status is
 * written at once. One write runs at a time.
 */
export const createReflectCoalescer = ({
  delayMs,
  write,
  onError,
  setTimer = setTimeout,
  clearTimer = clearTimeout,
}: ReflectCoalescerOptions) => {
  const waiting = new Map<string, UploadIntent>();
  const lastHandedOver = new Map<string, UploadIntent>();
  let timer: Timer | null = null;
  const inTurn = makeMutex();

  const handOver = (fileId: string, intent: UploadIntent): Promise<void> => {
    lastHandedOver.set(fileId, intent);
    return inTurn(() => write(fileId, intent)).catch((error: unknown) => {
      // Otherwise the same status would be taken for written when it is submitted again.
      if (lastHandedOver.get(fileId) === intent) lastHandedOver.delete(fileId);
      onError?.(error);
    });
  };

  const flush = async (): Promise<void> => {
    if (timer !== null) clearTimer(timer);
    timer = null;
    const intents = [...waiting];
    waiting.clear();
    await Promise.all(intents.map(([fileId, intent]) => handOver(fileId, intent)));
  };

  return {
    /** The number of files whose status still waits to be written. */
    get pendingCount() {
      return waiting.size;
    },
    flush,
    /** Resolves once a final status is written, but at once for others, which wait. */
    submit: async (fileId: string, intent: UploadIntent): Promise<void> => {
      const isFinal = intent.status === 'succeeded' || intent.status === 'failed';
      const isKnown = isSameIntent(lastHandedOver.get(fileId), intent);
      if (isKnown || isFinal) waiting.delete(fileId);
      if (isKnown) return;
      if (isFinal) return handOver(fileId, intent);
      waiting.set(fileId, intent);
      timer ??= setTimer(() => void flush(), delayMs);
    },
  };
};
