import Unlink from 'lucide-react-native/icons/unlink';
import UsersRound from 'lucide-react-native/icons/users-round';
import type { MenuAction } from '#/components/layers/ActionsMenu';
import { useOpenState } from '#/components/layers/useOpenState';
import { useGoogleCalendarConnection } from './google/useGoogleCalendarConnection';
import { CalendarSharingDialog } from './sharing/CalendarSharingDialog';
import { useOwnExternalCalendars } from './useOwnExternalCalendars';

/** The user's actions on external calendars. The caller must render `dialog` beside the control that offers them. */
export const useExternalCalendarActions = (options?: { subscribed: boolean }) => {
  const calendars = useOwnExternalCalendars();
  const connection = useGoogleCalendarConnection(options);
  const sharing = useOpenState({});
  // While the server can't be asked, calendars on the device mean that there is a link.
  const isLinked = connection.isConnected ?? calendars.length > 0;
  const actions: MenuAction[] = [
    { id: 'sharing', label: 'تعديل إعدادات المشاركة', icon: UsersRound, onPress: sharing.open },
  ];
  if (isLinked) {
    const onPress = connection.requestDisconnect;
    actions.push({ id: 'disconnect', label: 'فصل تقويم Google الخاص بي', icon: Unlink, isDestructive: true, onPress });
  }
  const dialog = <CalendarSharingDialog isOpen={sharing.isOpen} onClose={sharing.close} />;
  return { calendars, connection, isLinked, actions, dialog };
};
