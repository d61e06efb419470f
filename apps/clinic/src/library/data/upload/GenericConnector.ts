import type { RefusedChanges, UploadTransaction } from '@quorvelane/domain/upload';
import type { UploadAnswer } from './QuorvelaneAPIUploader';

export type QueuedTransaction = UploadTransaction & {
  /** Takes the transaction out of the queue. */
  complete: () => Promise<void>;
};

export type TransactionHandler = {
  getNextTransaction: () => Promise<QueuedTransaction | null>;
  /** Stores refused changes, where the user can see them. */
  setAside: (refused: readonly RefusedChanges[]) => Promise<void>;
  /** Called when sent changes wait on the server because their clinic is banned: they may be refused later. */
  expectRefusals: () => void;
  completeTransaction: (transaction: QueuedTransaction) => Promise<void>;
};

/** Tells the engine to try again after its delay. */
class UploadDelayedError extends Error {
  override readonly name = 'UploadDelayedError';
}

type Uploader = { upload: (transactions: readonly UploadTransaction[]) => Promise<UploadAnswer> };

/** Uploads the queue in order, one transaction at a time. */
export class GenericConnector {
  #running: Promise<void> | undefined;

  constructor(
    private readonly uploader: Uploader,
    private readonly isWorkingOffline$: { peek: () => boolean },
  ) {}

  /** Never two runs at once: a duplicate of a change could arrive after the one that followed it. */
  uploadDataWithTransactionHandler(handler: TransactionHandler): Promise<void> {
    this.#running ??= this.#sendAll(handler).finally(() => {
      this.#running = undefined;
    });
    return this.#running;
  }

  async #sendAll({ getNextTransaction, setAside, expectRefusals, completeTransaction }: TransactionHandler) {
    // The queue gives the same first transaction until it is completed.
    for (;;) {
      if (this.isWorkingOffline$.peek()) throw new UploadDelayedError('Working offline');
      const next = await getNextTransaction();
      if (!next) return;
      const answer = await this.uploader.upload([next]);
      if (answer === 'retry') throw new UploadDelayedError('The server did not take the changes yet');
      if (answer.refused.length > 0) await setAside(answer.refused);
      if (answer.banned_clinics) expectRefusals();
      await completeTransaction(next);
    }
  }
}
