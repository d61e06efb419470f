import { ProgressStrip } from './ProgressStrip';

/** Stands by a list that is still filling up for the first time; `name` says of what. */
export const InitialSyncIndicator = ({ name }: { name: string }) => (
  <ProgressStrip
    value={null}
    label="المزامنة الأولى"
    testID="initial-sync"
    message={`نُزامن بيانات ${name} من السحابة للمرة الأولى. قد تكون القائمة غير مكتملة حتى انتهاء المزامنة.`}
  />
);
