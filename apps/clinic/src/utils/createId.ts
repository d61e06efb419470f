import { timedId } from '@quorvelane/domain/timedId';

/**
 * The id of every row that a device makes. It shows when it was made: where nobody may know, take `crypto.randomUUID`.
 */
export const createId = (): string => timedId(globalThis.crypto.randomUUID(), Date.now());
