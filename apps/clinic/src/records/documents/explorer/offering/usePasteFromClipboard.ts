/*
 * Reads the clipboard and hands what it finds to the caller; a refused permission becomes an
 * alert, while other errors end silently.
 */
import { useCallback } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { readClipboardAsUploaded } from '#/records/documents/adding/sources';
import type { UploadedFile } from '#/records/documents/adding/UploadedFile';

/** Adds the pictures in the clipboard. */
export const usePasteFromClipboard = (onPaste: (files: UploadedFile[]) => void) => {
  const alert = useAlert();
  return useCallback(async () => {
    try {
      const files = await readClipboardAsUploaded();
      // `onPaste` can count on at least one file. An error that it throws synchronously lands in
      // the same `catch`.
      if (files.length > 0) onPaste(files);
    } catch (error) {
      // Any other failure means that there is nothing to paste.
      if ((error as Partial<Error>)?.name !== 'NotAllowedError') return;
      alert(
        'تعذّر الوصول إلى الحافظة',
        'لقد رُفض إذن الوصول إلى الحافظة. الرجاء السماح به من إعدادات الموقع في المتصفح ثم المحاولة مرة أخرى.',
      );
    }
  }, [alert, onPaste]);
};
