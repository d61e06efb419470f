/** A random UUID: the id of every row that a device makes. */
export const createId = (): string => globalThis.crypto.randomUUID();
