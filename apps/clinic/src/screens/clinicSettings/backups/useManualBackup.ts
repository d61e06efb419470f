/*
 * Asks the server for a backup and turns the outcome into an alert. The settings are marked as
 * copying just before the request, and fetched again at the end, which replaces the mark with what
 * the server says. An error goes to tellOfFailure, which first finds out whether the backup may
 * still be in the making.
 */
import { TRPCClientError } from '@trpc/client';
import { useState } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { isUnanswered } from '#/library/api/isUnanswered';
import { trpc } from '#/library/api/trpc';
import { userMessageOf } from '#/library/explainFailure';
import { useLocale } from '#/library/locale/LocaleProvider';
import { createLogger } from '#/library/logging/createLogger';
import { RequestTimeoutError } from '#/library/session/deadlines';
import { StepUpDismissedError, withStepUp } from '#/library/session/stepUp';
import { useOrganization } from '#/library/user/organizationContext';
import { openUrl } from './openUrl';
import type { BackupSettingsState } from './useBackupSettings';

const logger = createLogger('Backups');

export type ManualBackupDestination = 'download' | 'google_drive';

/** Whether the request timed out here, while the server still makes the backup. */
const hasTimedOut = (error: unknown) => error instanceof TRPCClientError && error.cause instanceof RequestTimeoutError;

/** Makes a backup on request, and shows the result. */
export const useManualBackup = ({ markCopying, refetch }: Pick<BackupSettingsState, 'markCopying' | 'refetch'>) => {
  const { organizationId } = useOrganization();
  const { numberFormatter } = useLocale();
  const alert = useAlert();
  const [running, setRunning] = useState<ManualBackupDestination | null>(null);

  /** As the server says now: while it doesn't answer, `data` is still what was shown before. */
  const isCopying = async () => {
    const { isSuccess, data } = await refetch();
    return isSuccess && data?.isCopying === true;
  };

  const tellOfFailure = async (error: unknown) => {
    if (error instanceof StepUpDismissedError) return;
    // A timeout counts as still running without another request. After any other unanswered
    // request the server is asked, and only a fresh yes prevents the error below.
    if (hasTimedOut(error) || (isUnanswered(error) && (await isCopying()))) {
      alert('ما زالت النسخة قيد الإعداد', 'ستظهر بين «النُّسَخ الأخيرة» عند اكتمالها.', [{ text: 'حسنًا' }]);
      return;
    }
    logger.error('Failed to trigger manual backup', error);
    // An unanswered request shows the error's own message, any other failure what userMessageOf
    // finds, and a general text replaces a missing one.
    const reason = isUnanswered(error) && error instanceof Error ? error.message : userMessageOf(error);
    alert('خطأ', reason ?? 'حدث خطأ غير متوقع', [{ text: 'حسنًا' }]);
  };

  const runManualBackup = async (destination: ManualBackupDestination): Promise<void> => {
    setRunning(destination);
    try {
      const { success, downloadUrl } = await withStepUp(() => {
        // Inside the callback, so that the mark is set right before the request, each time
        // withStepUp calls it.
        markCopying();
        return trpc.scheduledExport.run.mutate({ organizationId, destination });
      }, 'لإنشاء نسخة احتياطية من بيانات العيادة');
      if (success && destination === 'google_drive') {
        alert('نجاح', 'تم حفظ النسخة الاحتياطية في Google Drive.', [{ text: 'حسنًا' }]);
      } else if (success && downloadUrl) {
        alert(
          'نجاح',
          `تم إنشاء النسخة الاحتياطية. يمكنك تحميلها الآن، أو من «النُّسَخ الأخيرة» خلال ${numberFormatter.format(48)} ساعة.`,
          [
            { text: 'لاحقًا', style: 'cancel' },
            { text: 'تحميل', onPress: () => void openUrl(downloadUrl) },
          ],
        );
      }
    } catch (error) {
      await tellOfFailure(error);
    } finally {
      // Reached only after tellOfFailure has finished, so the buttons stay disabled while the
      // server is asked. The refetch also clears the mark when the user didn't confirm who they
      // are.
      setRunning(null);
      void refetch();
    }
  };

  return { runManualBackup, running };
};
