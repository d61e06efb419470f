import type { PickedAddress } from './PickFile';

/** A file of the browser, however it came into the page. */
export const describeFile = (file: File): PickedAddress => {
  const address = URL.createObjectURL(file);
  return {
    name: file.name,
    address,
    mimeType: file.type || null,
    size: file.size,
    readStart: async (length) => new Uint8Array(await file.slice(0, length).arrayBuffer()),
    letGo: () => URL.revokeObjectURL(address),
  };
};
