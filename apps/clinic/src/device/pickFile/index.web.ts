import { type PickFile, refuseTooLong } from './PickFile';

export type { PickedFile, PickFile } from './PickFile';

/** Browsers open their dialog only right after a press. */
export const pickFile: PickFile = async (accepted) => {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept: accepted.join(), hidden: true });
  // Some browsers forget an input that is not in the page, and what was chosen with it.
  document.body.append(input);
  try {
    await new Promise<void>((resolve) => {
      input.addEventListener('change', () => resolve());
      input.addEventListener('cancel', () => resolve());
      input.click();
    });
    const file = input.files?.[0];
    if (!file) return null;
    refuseTooLong(file.size);
    return { name: file.name, bytes: new Uint8Array(await file.arrayBuffer()) };
  } finally {
    input.remove();
  }
};
