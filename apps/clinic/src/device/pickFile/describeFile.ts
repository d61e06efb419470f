import type { PickedAddress } from './PickFile';

/** What lies at the addresses. Whoever fetched it there would have a copy of the whole file in memory. */
const chosen = new Map<string, Blob>();

/** A file of the browser, however it came into the page. It stays where it is, and is read only when it is needed. */
export const describeFile = (file: File): PickedAddress => {
  // In pieces, which belong to the file as it is now: once that is changed or gone, reading fails. The file itself would
  // then be empty, and stored so. It would also be stored without waiting for the disk, and be lost in a power cut.
  const content = new Blob([file.slice(0, 1), file.slice(1)], { type: file.type });
  const address = URL.createObjectURL(content);
  chosen.set(address, content);
  return {
    name: file.name,
    address,
    mimeType: file.type || null,
    size: content.size,
    readStart: async (length) => new Uint8Array(await content.slice(0, length).arrayBuffer()),
    letGo: () => {
      chosen.delete(address);
      URL.revokeObjectURL(address);
    },
  };
};

export const readAddress = async (address: string): Promise<Blob> =>
  chosen.get(address) ?? (await fetch(address)).blob();
