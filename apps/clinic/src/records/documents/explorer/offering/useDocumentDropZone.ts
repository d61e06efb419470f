import { useRef } from 'react';
import type { View } from 'react-native';
import type { UploadedFile } from '#/records/documents/adding/UploadedFile';

export type DropZoneOptions = { onAdd: (files: UploadedFile[]) => void; enabled: boolean };

/** Takes files that are dragged here from other windows, in browsers only. */
export const useDocumentDropZone = (_options: DropZoneOptions) => ({
  dropRef: useRef<View>(null),
  isDragOver: false,
});
