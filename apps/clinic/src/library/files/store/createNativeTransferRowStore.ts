import type { TextStore } from '#/device/files/UserFiles';
import type { TransferRecord } from '../vocabulary';

const FLAG_KEY_PREFIX = 'flag:';

/** Transfers and flags as JSON in a text store, to which other tabs write, too. */
export const createNativeTransferRowStore = (store: TextStore) => ({
  get: async (key: string): Promise<TransferRecord | null> => {
    const text = await store.get(key);
    return text ? JSON.parse(text) : null;
  },
  getAll: async (): Promise<TransferRecord[]> => {
    const entries = await store.entries();
    return entries
      .filter(([key, text]) => text && !key.startsWith(FLAG_KEY_PREFIX))
      .map(([, text]) => JSON.parse(text));
  },
  getFlag: async (name: string) => (await store.get(FLAG_KEY_PREFIX + name)) === 'true',
  setFlag: (name: string, isOn: boolean) => store.update(FLAG_KEY_PREFIX + name, () => (isOn ? 'true' : undefined)),
  /** Replaces the current row by what `change` makes of it. Null leaves it as it is. */
  put: async (key: string, change: (row: TransferRecord | null) => TransferRecord | null) => {
    let before: TransferRecord | null = null;
    let after: TransferRecord | null = null;
    await store.update(key, (text) => {
      before = text ? JSON.parse(text) : null;
      after = change(before);
      return after ? JSON.stringify(after) : text;
    });
    return { before, after } as { before: TransferRecord | null; after: TransferRecord | null };
  },
  /** Deletes the current row unless it `isNeeded`; resolves to whether it is gone. */
  delete: async (key: string, isNeeded: (row: TransferRecord) => boolean) => {
    let isGone = true;
    await store.update(key, (text) => {
      isGone = !text || !isNeeded(JSON.parse(text));
      return isGone ? undefined : text;
    });
    return isGone;
  },
});

export type TransferRowStore = ReturnType<typeof createNativeTransferRowStore>;
