/*
 * Reduces the connection, session, ban and upload queue to the one message that matters most. The
 * states are checked from the gravest down, and the first that applies hides the rest. A queue of
 * unsent changes has its own message only when nothing else is wrong.
 */
import { useValue } from '@legendapp/state/react';
import Ban from 'lucide-react-native/icons/ban';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import CloudOff from 'lucide-react-native/icons/cloud-off';
import CloudUpload from 'lucide-react-native/icons/cloud-upload';
import type { IconComponent } from '#/components/Icon';
import { countChanges } from '#/components/signOut/countChanges';
import { useSystemStatus } from '#/library/data/liveQueries';
import { useIsDisconnected } from '#/library/data/useIsDisconnected';
import { useLocale } from '#/library/locale/LocaleProvider';
import { sessionExpired$ } from '#/library/session/state';
import { useIsBanned } from '#/library/user/useIsBanned';

export type SyncState = { text: string; icon: IconComponent; tone: 'syncing' | 'warning' | 'expired' | 'banned' };

/** The reason why this device isn't in sync with the server; null if it is. */
export const useSyncState = (): SyncState | null => {
  const { pendingUploadCount } = useSystemStatus();
  const isDisconnected = useIsDisconnected();
  const isExpired = useValue(sessionExpired$);
  const isBanned = useIsBanned();
  const { format } = useLocale().numberFormatter;
  // Left empty when nothing waits, which both the offline text and the last line rely on as a
  // false value.
  const waiting = pendingUploadCount > 0 ? `${countChanges(pendingUploadCount, format)} بانتظار الإرسال` : '';
  if (isBanned) return { text: 'الحساب محظور', icon: Ban, tone: 'banned' };
  if (isExpired) return { text: 'انتهت صلاحية الجلسة', icon: CircleAlert, tone: 'expired' };
  // Offline with 3 changes waiting, the text counts them but keeps the warning tone; with none, it
  // only says that there is no connection.
  if (isDisconnected) return { text: waiting || 'غير متصل', icon: CloudOff, tone: 'warning' };
  return waiting ? { text: waiting, icon: CloudUpload, tone: 'syncing' } : null;
};
