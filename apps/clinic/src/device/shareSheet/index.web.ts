import type { ShareSheet } from './ShareSheet';

export const shareSheet: ShareSheet = {
  get isAvailable() {
    return typeof globalThis.navigator?.share === 'function';
  },
  open: async (text, url) => {
    try {
      await navigator.share(url ? { text, url } : { text });
    } catch (error) {
      const wasClosed = (error as Partial<Error>).name === 'AbortError';
      if (!wasClosed) throw error;
    }
  },
};
