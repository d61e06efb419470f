import { makeKeyedMutex } from '@quorvelane/domain/makeMutex';
import type { FileGateway } from '../gateway/createFileGateway';
import { newTransfer, transferKey } from '../transferRules';
import { type FileRecord, TransferKind, type TransferRecord, TransferStatus, Urgency } from '../vocabulary';
import type { TransferRowStore } from './createNativeTransferRowStore';

type RowChange = Partial<Omit<TransferRecord, 'fileId' | 'kind'>>;

export type TransferChange = {
  fileId: string;
  kind: TransferKind;
  /**
   * Fields that aren't named stay as they are, also when another tab has just changed them. A function gets the current
   * row, and cancels the whole change by returning null.
   */
  transfer: RowChange | ((row: TransferRecord | null) => RowChange | null);
  /** What the attempt has found out about the file. */
  file?: Partial<FileRecord>;
};

/** The defaults of a new row. */
const newRow = (fileId: string, kind: TransferKind) =>
  newTransfer({
    fileId,
    kind,
    collection: 'unknown',
    urgency: Urgency.Delayed,
    pinned: false,
    isExplicitlyRequested: false,
    sessionId: null,
    now: 0,
  });

const pausedFlag = (kind: TransferKind) => `paused:${kind}`;

/** The only access to a user's transfers: it keeps them over restarts, and tells listeners of each change. */
export class PersistentTransferStore {
  readonly #listeners = new Set<() => void>();
  /** A mutex for each row. */
  readonly #inTurn = makeKeyedMutex();

  constructor(
    private readonly rows: TransferRowStore,
    private readonly gateway: Pick<FileGateway, 'getFile' | 'applyFilePatch' | 'reflectTransfer'>,
  ) {}

  getFile = (fileId: string) => this.gateway.getFile(fileId);

  getTransfer = (fileId: string, kind: TransferKind) => this.rows.get(transferKey(fileId, kind));

  /** The transfers that neither run nor have succeeded. */
  async listPending(): Promise<TransferRecord[]> {
    const isPending = ({ status }: TransferRecord) =>
      status !== TransferStatus.Processing && status !== TransferStatus.Succeeded;
    return (await this.rows.getAll()).filter(isPending);
  }

  async listByStatus(status: TransferStatus): Promise<TransferRecord[]> {
    return (await this.rows.getAll()).filter((row) => row.status === status);
  }

  listAll = () => this.rows.getAll();

  /** Removes a row unless it `isNeeded`; resolves to whether it is gone. */
  async remove(
    fileId: string,
    kind: TransferKind,
    isNeeded: (row: TransferRecord) => boolean = () => false,
  ): Promise<boolean> {
    const key = transferKey(fileId, kind);
    const isGone = await this.#inTurn(key, () => this.rows.delete(key, isNeeded));
    this.notifyExternalChange();
    return isGone;
  }

  async getPausedKinds(): Promise<TransferKind[]> {
    const kinds = [TransferKind.Upload, TransferKind.Download];
    const flags = await Promise.all(kinds.map((kind) => this.rows.getFlag(pausedFlag(kind))));
    return kinds.filter((_, index) => flags[index]);
  }

  async setKindPaused(kind: TransferKind, isPaused: boolean): Promise<void> {
    await this.rows.setFlag(pausedFlag(kind), isPaused);
    this.notifyExternalChange();
  }

  /**
   * Changes a transfer, or begins one. Writes of one transfer run in the order of the calls. Resolves with the new row,
   * or with null when nothing was to be written.
   */
  apply(change: TransferChange): Promise<TransferRecord | null> {
    return this.#inTurn(transferKey(change.fileId, change.kind), () => this.#applyLocked(change));
  }

  /** Calls `listener` after each change of a row or of a paused direction. Returns a function that ends that. */
  watch(listener: () => void): () => void {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  }

  /** Calls the listeners. To be called when another tab has written, too. */
  notifyExternalChange(): void {
    for (const listener of this.#listeners) listener();
  }

  async #applyLocked({ fileId, kind, transfer, file }: TransferChange): Promise<TransferRecord | null> {
    const { before, after } = await this.rows.put(transferKey(fileId, kind), (row) => {
      const change = typeof transfer === 'function' ? transfer(row) : transfer;
      // Late progress doesn't bring a transfer back that was discarded, perhaps in another tab.
      if (!change || !(row || change.status)) return null;
      return { ...(row ?? newRow(fileId, kind)), ...change };
    });
    if (!after) return null;
    if (file) await this.gateway.applyFilePatch(fileId, file);
    if (before?.status !== after.status) await this.gateway.reflectTransfer(fileId, kind, after);
    this.notifyExternalChange();
    return after;
  }
}
