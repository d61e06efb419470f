/*
 * Shares through the browser's own share function. Texts go straight to it; a stored file is first
 * fetched and rebuilt under its name, then checked against what the browser accepts.
 */
import { UserFacingError } from '#/utils/UserFacingError';
import type { ShareSheet } from './ShareSheet';

export type { SharedFile } from './ShareSheet';

const canShare = (file: File) => globalThis.navigator?.canShare?.({ files: [file] }) ?? false;

export const shareSheet: ShareSheet = {
  // A getter, so the browser is asked at each read and not while the module loads.
  get isAvailable() {
    return typeof globalThis.navigator?.share === 'function';
  },
  open: async (text, url) => {
    try {
      await navigator.share(url ? { text, url } : { text });
    } catch (error) {
      // Closing the sheet counts as done; other failures reach the caller.
      const wasClosed = (error as Partial<Error>).name === 'AbortError';
      if (!wasClosed) throw error;
    }
  },
  get takesFiles() {
    // An empty PNG serves as the probe; other types may still be refused later.
    return canShare(new File([], 'photo.png', { type: 'image/png' }));
  },
  openFile: async ({ address, name, mimeType }) => {
    const content = await (await fetch(address)).blob();
    const file = new File([content], name, { type: mimeType ?? '' });
    if (!canShare(file))
      throw new UserFacingError('لا يشارك هذا المتصفّح ملفات من هذا النوع. يمكن تنزيل الملف ثم إرساله.');
    await navigator.share({ files: [file] });
  },
};
