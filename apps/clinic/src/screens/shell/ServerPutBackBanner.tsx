import { useValue } from '@legendapp/state/react';
import { AlertStrip } from '#/components/AlertStrip';
import { isServerPutBack$, serverCopiedAt$ } from '#/library/data/upload/bringBackLostRows';
import { useLocale } from '#/library/locale/LocaleProvider';

/**
 * Shown after the server was restored from an older backup. Each device has a part of what it lost, so the message asks
 * to open the application on all of them. What was deleted on a device that never comes back stays undeleted.
 */
export function ServerPutBackBanner() {
  const { longDateTimeFormatter } = useLocale();
  const copiedAt = useValue(serverCopiedAt$);
  if (!useValue(isServerPutBack$)) return null;
  const copy = copiedAt ? `نسخة ${longDateTimeFormatter.format(new Date(copiedAt))}` : 'نسخة أقدم';
  return (
    <AlertStrip
      level="warn"
      message={`أُعيد الخادم إلى ${copy}، وأعاد إليه هذا الجهاز ما كان محفوظًا عليه. يلزم فتح التطبيق على بقية أجهزة العيادة ليعود ما حُفظ منها. قد يظهر من جديد ما حُذف بعد تلك النسخة، ومنه الدفعات، فتلزم مراجعته.`}
      testID="server-put-back"
      dismissTestID="server-put-back-dismiss"
      onDismiss={() => isServerPutBack$.set(false)}
    />
  );
}
