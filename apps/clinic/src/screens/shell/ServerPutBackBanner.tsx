import { useValue } from '@legendapp/state/react';
import { AlertStrip } from '#/components/AlertStrip';
import { isServerPutBack$ } from '#/library/data/upload/bringBackLostRows';

/**
 * Shown after the server was restored from an older backup. Each device has a part of what it lost, so the message asks
 * to open the application on all of them.
 */
export function ServerPutBackBanner() {
  if (!useValue(isServerPutBack$)) return null;
  return (
    <AlertStrip
      level="warn"
      message="أُعيد الخادم إلى نسخة أقدم، وأعاد إليه هذا الجهاز ما كان محفوظًا عليه. يلزم فتح التطبيق على بقية أجهزة العيادة ليعود ما حُفظ منها."
      testID="server-put-back"
      dismissTestID="server-put-back-dismiss"
      onDismiss={() => isServerPutBack$.set(false)}
    />
  );
}
