import DatabaseZap from 'lucide-react-native/icons/database-zap';
import type { ReactNode } from 'react';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { useAskAndSignOut } from '#/components/signOut/useAskAndSignOut';
import { appState } from '#/device/appState';
import { useSystem } from '#/library/data/liveQueries';
import { ShellBackdrop } from './ShellBackdrop';

/** Shows an error if the database can't be opened: an empty clinic would look as if all patients were lost. */
export function OpenDatabaseGate({ children }: { children: ReactNode }) {
  return useSystem().isOpen ? children : <DatabaseUnavailableState />;
}

const FAILED = {
  title: 'تعذّر فتح البيانات المحفوظة على هذا الجهاز',
  subtitle:
    'قد تكون مساحة التخزين ممتلئة أو محظورة. إذا تكرّر ذلك، فيمكن تسجيل الخروج ثم الدخول لتنزيل البيانات من جديد.',
};
const UNSUPPORTED = {
  title: 'لا يمكن حفظ بيانات العيادة في هذا المتصفّح',
  subtitle: 'يحدث ذلك في نوافذ التصفّح الخاص وفي المتصفّحات القديمة. يمكن متابعة العمل في نافذة عادية أو متصفّح أحدث.',
};

function DatabaseUnavailableState() {
  const { isUnsupported } = useSystem();
  const signOut = useAskAndSignOut();
  return (
    <ShellBackdrop>
      <NonIdealState
        testID="database-unavailable-state"
        icon={stateIcon(DatabaseZap)}
        {...(isUnsupported ? UNSUPPORTED : FAILED)}
        action={{ label: 'إعادة المحاولة', onPress: () => void appState.restart() }}
        secondaryAction={{ label: 'تسجيل الخروج', onPress: signOut }}
      />
    </ShellBackdrop>
  );
}
