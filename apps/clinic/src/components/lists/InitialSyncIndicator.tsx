import { ProgressStrip } from './ProgressStrip';

/** Shown below a list during the first sync; `name` is what it lists. */
export const InitialSyncIndicator = ({ name }: { name: string }) => (
  <ProgressStrip
    value={null}
    label="المزامنة الأولى"
    testID="initial-sync"
    message={`نُزامن بيانات ${name} من السحابة للمرة الأولى. قد تكون القائمة غير مكتملة حتى انتهاء المزامنة.`}
  />
);
