import type { DropZoneOptions } from './useDocumentDropZone';

/** Takes files that are pasted by the keyboard. Phones hand none over. */
export const usePastedFiles = (_options: DropZoneOptions) => {};
