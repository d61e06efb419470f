import { AlertStrip } from '../../components/AlertStrip';
import { ProgressBar } from '../../components/ProgressBar';

/** Stands over a list that is still filling up for the first time. */
export const InitialSyncIndicator = () => (
  <>
    <ProgressBar value={null} label="المزامنة الأولى" className="h-1 rounded-none" />
    <AlertStrip
      level="info"
      testID="initial-sync"
      message="نُزامن بيانات المرضى من السحابة للمرة الأولى. قد تكون القائمة غير مكتملة حتى انتهاء المزامنة."
    />
  </>
);
