import DatabaseZap from 'lucide-react-native/icons/database-zap';
import type { ReactNode } from 'react';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { useAskAndSignOut } from '#/components/signOut/useAskAndSignOut';
import { appState } from '#/device/appState';
import { useSystem } from '#/library/data/liveQueries';
import type { PowerSyncSystem } from '#/library/data/PowerSyncSystem';
import { isStorageFullError } from '#/library/files/classifyStorageError';
import { ShellBackdrop } from './ShellBackdrop';

/** Shows an error if the database can't be opened: an empty clinic would look as if all patients were lost. */
export function OpenDatabaseGate({ children }: { children: ReactNode }) {
  return useSystem().isOpen ? children : <DatabaseUnavailableState />;
}

const TITLE = 'تعذّر فتح البيانات المحفوظة على هذا الجهاز';
const FULL = {
  title: 'لا توجد مساحة كافية على هذا الجهاز',
  subtitle: 'لا يمكن فتح بيانات العيادة قبل تحرير مساحة عليه. ما حُفظ منها هنا باقٍ.',
};
const DAMAGED = {
  title: TITLE,
  subtitle: 'ملف البيانات تالف. يمكن تسجيل الخروج ثم الدخول لتنزيلها من جديد.',
};
const FAILED = {
  title: TITLE,
  subtitle: 'لم يُمسح منها شيء. إذا تكرّر ذلك، فقد تنجح المحاولة بعد إعادة تشغيل الجهاز.',
};
const FOR_NEWER_BROWSER = {
  title: TITLE,
  subtitle: 'حفظها إصدار أحدث من هذا المتصفّح، وهي باقية هنا. ستُفتح كما هي بعد تحديث المتصفّح.',
};
const UNSUPPORTED = {
  title: 'لا يمكن حفظ بيانات العيادة في هذا المتصفّح',
  subtitle: 'يحدث ذلك في نوافذ التصفّح الخاص وفي المتصفّحات القديمة. يمكن متابعة العمل في نافذة عادية أو متصفّح أحدث.',
};

/** What SQLite says of a file that it can't read any more. */
const DAMAGE = /malformed|not a database/;

/** Only who has lost the data anyway is told to sign out: that wipes the device. */
const explain = ({ isUnsupported, failure }: Pick<PowerSyncSystem, 'isUnsupported' | 'failure'>) => {
  if (isUnsupported) return UNSUPPORTED;
  if (isStorageFullError(failure)) return FULL;
  if (/newer browser/.test(String(failure))) return FOR_NEWER_BROWSER;
  return DAMAGE.test(String(failure)) ? DAMAGED : FAILED;
};

function DatabaseUnavailableState() {
  const system = useSystem();
  const signOut = useAskAndSignOut();
  return (
    <ShellBackdrop>
      <NonIdealState
        testID="database-unavailable-state"
        icon={stateIcon(DatabaseZap)}
        {...explain(system)}
        action={{ label: 'إعادة المحاولة', onPress: () => void appState.restart() }}
        secondaryAction={{ label: 'تسجيل الخروج', onPress: signOut }}
      />
    </ShellBackdrop>
  );
}
