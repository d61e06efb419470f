import { timedId } from '@quorvelane/domain/timedId';

/** The id of every row that a device makes. It tells when: what must not is random altogether. */
export const createId = (): string => timedId(globalThis.crypto.randomUUID(), Date.now());
