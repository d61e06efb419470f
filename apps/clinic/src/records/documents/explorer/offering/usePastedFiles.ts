import type { DropZoneOptions } from './useDocumentDropZone';

/** Takes files that are pasted by the keyboard, in browsers only. */
export const usePastedFiles = (_options: DropZoneOptions) => {};
