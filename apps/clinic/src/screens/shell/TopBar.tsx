import { useValue } from '@legendapp/state/react';
import { useRouter } from 'expo-router';
import CloudOff from 'lucide-react-native/icons/cloud-off';
import CloudUpload from 'lucide-react-native/icons/cloud-upload';
import { Pressable, View } from 'react-native';
import { Icon } from '../../components/Icon';
import { Text } from '../../components/Text';
import { useSystemStatus } from '../../library/data/liveQueries';
import { sessionExpired$ } from '../../library/session/state';
import { useNullableOrganization } from '../../library/user/organizationContext';
import { useUser } from '../../library/user/userContext';
import { getFullName } from '../../utils/getFullName';
import { countChanges } from '../account/countChanges';

/** The dark frame: which clinic, whether everything has reached the server, and who is signed in. */
export function TopBar() {
  const router = useRouter();
  const { profile } = useUser();
  const { organizationId, allOrganizations } = useNullableOrganization();
  const clinic = allOrganizations.find((organization) => organization.id === organizationId);
  const name = profile ? getFullName(profile) : '';
  return (
    <View className="h-14 flex-row items-center gap-3 bg-primary-800 px-4 dark:bg-primary-100">
      <Text numberOfLines={1} className="flex-1 font-semibold text-primary-50 dark:text-primary-900">
        {clinic?.name ?? ''}
      </Text>
      <SyncState />
      <Pressable
        testID="profile-button"
        role="button"
        aria-label={`الحساب: ${name}`}
        hitSlop={4}
        onPress={() => router.push('/account')}
        className="size-9 items-center justify-center rounded-full border border-primary-400 bg-primary-700 dark:bg-primary-200"
      >
        <Text className="font-medium text-primary-50 text-sm dark:text-primary-900">{name.charAt(0) || '؟'}</Text>
      </Pressable>
    </View>
  );
}

function SyncState() {
  const { connected, pendingUploadCount } = useSystemStatus();
  const isExpired = useValue(sessionExpired$);
  if (connected && pendingUploadCount === 0 && !isExpired) return null;
  const waiting = pendingUploadCount > 0 ? `${countChanges(pendingUploadCount)} بانتظار الإرسال` : '';
  return (
    <View role="status" className="flex-row items-center gap-1.5">
      <Icon as={connected ? CloudUpload : CloudOff} className="size-4 text-primary-200 dark:text-primary-800" />
      <Text className="text-primary-100 text-xs dark:text-primary-800">
        {isExpired ? 'انتهت صلاحية الجلسة' : waiting || 'غير متصل'}
      </Text>
    </View>
  );
}
