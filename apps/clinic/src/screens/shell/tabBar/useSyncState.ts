import { useValue } from '@legendapp/state/react';
import Ban from 'lucide-react-native/icons/ban';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import CloudOff from 'lucide-react-native/icons/cloud-off';
import CloudUpload from 'lucide-react-native/icons/cloud-upload';
import type { IconComponent } from '../../../components/Icon';
import { useSystemStatus } from '../../../library/data/liveQueries';
import { sessionExpired$ } from '../../../library/session/state';
import { useIsBanned } from '../../../library/user/useIsBanned';
import { countChanges } from '../../account/countChanges';

export type SyncState = { text: string; icon: IconComponent; tone: 'syncing' | 'warning' | 'expired' | 'banned' };

/** What keeps this device from being level with the server; null while nothing does. */
export const useSyncState = (): SyncState | null => {
  const { connected, pendingUploadCount } = useSystemStatus();
  const isExpired = useValue(sessionExpired$);
  const isBanned = useIsBanned();
  const waiting = pendingUploadCount > 0 ? `${countChanges(pendingUploadCount)} بانتظار الإرسال` : '';
  if (isBanned) return { text: 'الحساب محظور', icon: Ban, tone: 'banned' };
  if (isExpired) return { text: 'انتهت صلاحية الجلسة', icon: CircleAlert, tone: 'expired' };
  if (!connected) return { text: waiting || 'غير متصل', icon: CloudOff, tone: 'warning' };
  return waiting ? { text: waiting, icon: CloudUpload, tone: 'syncing' } : null;
};
