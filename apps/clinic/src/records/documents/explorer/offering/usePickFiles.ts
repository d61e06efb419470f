import { useCallback } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { createLogger } from '#/library/logging/createLogger';
import { pickFilesAsUploaded } from '#/records/documents/adding/sources';
import type { UploadedFile } from '#/records/documents/adding/UploadedFile';

const logger = createLogger('PickFiles');

/** Adds files that the user picks. Phones also offer files that are only in a cloud, and can't read those offline. */
export const usePickFiles = (onPick: (files: UploadedFile[]) => void) => {
  const alert = useAlert();
  return useCallback(async () => {
    try {
      onPick(await pickFilesAsUploaded());
    } catch (error) {
      logger.warn('The chosen files could not be read', error);
      alert(
        'تعذّرت قراءة الملفات',
        'لم يُضف أي ملف. قد يكون بعضها محفوظًا على الإنترنت فقط: يمكن تنزيله إلى الجهاز ثم المحاولة مرة أخرى.',
      );
    }
  }, [alert, onPick]);
};
