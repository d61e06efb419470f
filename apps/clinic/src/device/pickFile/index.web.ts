import { type PickAddress, type PickFile, refuseTooLong } from './PickFile';

export type { PickAddress, PickedAddress, PickedFile, PickFile } from './PickFile';

/** Browsers open their dialog only right after a press. */
const choose = async (accepted: readonly string[]): Promise<File | undefined> => {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept: accepted.join(), hidden: true });
  // Some browsers forget an input that is not in the page, and what was chosen with it.
  document.body.append(input);
  try {
    await new Promise<void>((resolve) => {
      input.addEventListener('change', () => resolve());
      input.addEventListener('cancel', () => resolve());
      input.click();
    });
    return input.files?.[0];
  } finally {
    input.remove();
  }
};

export const pickFile: PickFile = async (accepted) => {
  const file = await choose(accepted);
  if (!file) return null;
  refuseTooLong(file.size);
  return { name: file.name, bytes: new Uint8Array(await file.arrayBuffer()) };
};

export const pickAddress: PickAddress = async (accepted) => {
  const file = await choose(accepted);
  if (!file) return null;
  const address = URL.createObjectURL(file);
  return { name: file.name, address, mimeType: file.type || null, letGo: () => URL.revokeObjectURL(address) };
};
