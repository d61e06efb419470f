import { makeMutex } from '@quorvelane/domain/makeMutex';
import type { UploadStatus } from './toUploadStatus';

/** What a file's rows are to say of its upload. */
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
 * Spares the database an upload's quick changes: of those within `delayMs` only the last is written. The end of an
 * upload is written at once. One write runs at a time.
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
      // Otherwise the same news would be taken for written when it comes again.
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
    /** How many files have news that isn't handed over yet. */
    get pendingCount() {
      return waiting.size;
    },
    flush,
    /** Resolves once an end is written; other news only waits. */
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
