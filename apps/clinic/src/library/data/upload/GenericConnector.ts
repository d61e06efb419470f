import type { RefusedChanges, UploadTransaction } from '@quorvelane/domain/upload';
import type { UploadAnswer } from './QuorvelaneAPIUploader';

export type QueuedTransaction = UploadTransaction & {
  /** See `sizeOf`. */
  size: number;
  /** Takes the transaction out of the queue. */
  complete: () => Promise<void>;
};

export type TransactionHandler = {
  /** The first in the queue, or the one that follows `previous`; null if that is larger than `room`. */
  getNextTransaction: (previous?: QueuedTransaction, room?: number) => Promise<QueuedTransaction | null>;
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

/**
 * The size of the transactions that go in one request: dozens of saves. The server reads so much at once; a larger text
 * must hold a single transaction (`parsePieces`).
 */
const ROOM_TOGETHER = 80_000;

/** What was refused of one transaction: the same reason may hold for several, whose records have names of their own. */
const refusedOf = ({ changes }: UploadTransaction, refused: readonly RefusedChanges[]): RefusedChanges[] => {
  if (refused.length === 0) return [];
  const own = new Set(changes.map((change) => change.client_change_id));
  return refused
    .map((reason) => ({ ...reason, client_change_ids: reason.client_change_ids.filter((id) => own.has(id)) }))
    .filter(({ client_change_ids }) => client_change_ids.length > 0);
};

/**
 * Uploads the queue in order. What was saved while the last request was on its way goes together in the next one: on a
 * slow line, each answer takes seconds. The server judges each transaction by itself.
 */
export class GenericConnector {
  #running: Promise<void> | undefined;
  /**
   * Once the server has failed on some, the first transaction goes alone: one that it can't take must not hold up those
   * before it.
   */
  #isCareful = false;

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

  async #sendAll(handler: TransactionHandler) {
    // The queue gives the same first transaction until it is completed.
    for (;;) {
      if (this.isWorkingOffline$.peek()) throw new UploadDelayedError('Working offline');
      const transactions = await this.#nextOf(handler);
      if (transactions.length === 0) return;
      const answer = await this.uploader.upload(transactions);
      if (answer !== 'unheard') this.#isCareful = answer === 'retry';
      if (typeof answer === 'string') throw new UploadDelayedError('The server did not take the changes yet');
      if (answer.banned_clinics) handler.expectRefusals();
      for (const transaction of transactions) {
        const refused = refusedOf(transaction, answer.refused);
        if (refused.length > 0) await handler.setAside(refused);
        await handler.completeTransaction(transaction);
      }
    }
  }

  async #nextOf({ getNextTransaction }: TransactionHandler): Promise<QueuedTransaction[]> {
    const transactions: QueuedTransaction[] = [];
    let room = ROOM_TOGETHER;
    for (let next = await getNextTransaction(); next; next = await getNextTransaction(next, room)) {
      transactions.push(next);
      room -= next.size;
      if (this.#isCareful || room <= 0) break;
    }
    return transactions;
  }
}
