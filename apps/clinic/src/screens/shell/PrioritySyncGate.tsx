/*
 * Holds back the clinic's screens until the first sync has delivered its priority data, and shows
 * a waiting page meanwhile. The gate latches: once released, it ignores later changes of the sync
 * status. The waiting page has three forms, chosen by whether the device is full and by how long
 * it has been waiting, with a shorter limit on a cellular connection.
 */
import { useQuery } from '@tanstack/react-query';
import CloudDownload from 'lucide-react-native/icons/cloud-download';
import HardDrive from 'lucide-react-native/icons/hard-drive';
import { type ReactNode, useEffect, useState } from 'react';
import { NonIdealState, stateIcon, waitingIcon } from '#/components/NonIdealState';
import { useAskAndSignOut } from '#/components/signOut/useAskAndSignOut';
import { appState } from '#/device/appState';
import { network } from '#/device/network';
import { usePrioritySyncStatus } from '#/library/data/liveQueries';
import { useIsDeviceFull } from '#/library/data/useIsDeviceFull';
import { ShellBackdrop } from './ShellBackdrop';

const SLOW_AFTER_MS = 30_000;
const SLOW_ON_CELLULAR_AFTER_MS = 15_000;

/** Shows the screens only once the clinic's first data has arrived, and from then on always. */
export function PrioritySyncGate({ children }: { children: ReactNode }) {
  const isSynced = usePrioritySyncStatus(1);
  // Starts from the current status, so a device that has its data already renders the screens at
  // once, without a flash of the waiting page.
  const [isReleased, setIsReleased] = useState(isSynced);
  // Set while rendering, not in an effect: React then renders again at once, before it shows the
  // waiting page. The check of `isReleased` keeps this from looping.
  if (isSynced && !isReleased) setIsReleased(true);
  return isReleased ? children : <LoadingState />;
}

function LoadingState() {
  // `networkMode: 'always'` lets this read run offline too, where the query would otherwise be
  // paused.
  const { data: state } = useQuery({
    queryKey: ['networkState'],
    queryFn: network.read,
    staleTime: 30_000,
    networkMode: 'always',
  });
  const [isSlow, setIsSlow] = useState(false);
  const signOut = useAskAndSignOut();
  const isDeviceFull = useIsDeviceFull();

  // Runs again when the network state arrives, and the timer then starts from zero. If a cellular
  // state is read 1 s after mounting, the page turns slow at about 16 s. Until then, the longer
  // limit applies. `isSlow` never goes back to false while this page is mounted.
  useEffect(() => {
    const timer = setTimeout(() => setIsSlow(true), state?.isCellular ? SLOW_ON_CELLULAR_AFTER_MS : SLOW_AFTER_MS);
    return () => clearTimeout(timer);
  }, [state]);

  // A full device comes first, since waiting longer doesn't help there: that form offers a retry,
  // while the slow one offers only signing out.
  return (
    <ShellBackdrop>
      {isDeviceFull ? (
        <NonIdealState
          testID="pre-init-state"
          icon={stateIcon(HardDrive)}
          title="لا توجد مساحة كافية على هذا الجهاز"
          subtitle="توقّف تنزيل بيانات العيادة، ويمكن متابعته بعد تحرير مساحة."
          action={{ label: 'إعادة المحاولة', onPress: () => void appState.restart() }}
          secondaryAction={{ label: 'تسجيل الخروج', onPress: signOut }}
        />
      ) : isSlow ? (
        <NonIdealState
          testID="pre-init-state"
          icon={stateIcon(CloudDownload)}
          title="لا زلنا نحاول تجهيز البيانات لأوّل استخدام"
          subtitle="يبدو أن الأمر يستغرق وقتًا أكثر من المعتاد. سننقلك إلى التطبيق بمجرد اكتمال العملية. إذا طال الانتظار أكثر، فقد تُحلّ المشكلة إذا أعدت تسجيل الدخول."
          secondaryAction={{ label: 'تسجيل الخروج ومحاولة الدخول مرة أخرى', onPress: signOut }}
        />
      ) : (
        <NonIdealState
          testID="pre-init-state"
          icon={waitingIcon}
          title="نُجهّز البيانات لأوّل استخدام"
          subtitle="قد يستغرق هذا بضع دقائق إن كان لديك الكثير من البيانات أو كانت سرعة الاتصال ضعيفة"
        />
      )}
    </ShellBackdrop>
  );
}
