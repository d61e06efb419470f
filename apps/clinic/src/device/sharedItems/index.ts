import { File, FileMode } from 'expo-file-system';
import { clearSharedPayloads, getResolvedSharedPayloadsAsync, getSharedPayloads } from 'expo-sharing';
import { decodeText } from '#/utils/decodeText';
import { appState } from '../appState';
import { links } from '../links';
import type { SharedItems } from './SharedItems';

export type { SharedItem, SharedItems } from './SharedItems';

/** More than one contact with its photo takes. The rest of a whole address book isn't read. */
const MAX_BYTES = 4_000_000;

/** Copies that the system made of shared files. */
const copies = new Set<string>();

const readStart = async (address: string) => {
  copies.add(address);
  const handle = new File(address).open(FileMode.ReadOnly);
  try {
    return decodeText(handle.readBytes(MAX_BYTES));
  } finally {
    handle.close();
  }
};

/** Empty if the sender's data can't be read: the application must start all the same. */
const readWaiting = () => {
  try {
    return getSharedPayloads();
  } catch {
    return [];
  }
};

export const sharedItems: SharedItems | 'unsupported' = {
  readKey: () =>
    readWaiting()
      .map(({ shareType, value }) => `${shareType}:${value}`)
      .join('|'),
  read: async () => {
    // `getResolvedSharedPayloadsAsync` would fetch every page whose address somebody shares.
    if (readWaiting().some(({ shareType }) => shareType === 'url')) return [];
    const payloads = await getResolvedSharedPayloadsAsync();
    return payloads.map(({ value, mimeType, contentMimeType, originalName, contentUri }) => ({
      value,
      mimeTypes: [contentMimeType, mimeType],
      fileName: originalName,
      ...(contentUri && { readContent: () => readStart(contentUri) }),
    }));
  },
  clear: () => {
    clearSharedPayloads();
    for (const address of copies) {
      copies.delete(address);
      try {
        new File(address).delete();
      } catch {
        // The system removes it some day.
      }
    }
  },
  subscribe: (listener) => {
    // On a split screen, people share without leaving this application: then only a link tells of it.
    const removers = [appState.subscribe(listener), links.subscribe(listener)];
    return () => {
      for (const remove of removers) remove();
    };
  },
};
