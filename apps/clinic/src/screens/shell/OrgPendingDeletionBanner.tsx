import { View } from 'react-native';
import { Text } from '../../components/Text';
import { useLocale } from '../../library/locale/LocaleProvider';
import { useIsDepartingOwner, useOrgLock } from '../../library/user/orgLock';
import { formatDeletionDateAr } from '../../utils/arabicCounts';

/** Tells the members of a clinic that goes with its owner why nothing can be changed any more. */
export function OrgPendingDeletionBanner() {
  const { locale } = useLocale();
  const lock = useOrgLock();
  const isDepartingOwner = useIsDepartingOwner();
  if (!lock || isDepartingOwner) return null;
  return (
    <View
      role="alert"
      testID="org-pending-deletion-banner"
      className="border-error-200 border-b bg-error-100 px-4 py-2"
    >
      <Text className="text-error-900 text-sm">
        {`ستُحذف هذه العيادة نهائيًا في ${formatDeletionDateAr(new Date(lock.scheduledFor), locale)} لأن مالكها الوحيد طلب حذف حسابه، وهي الآن للقراءة فقط.`}
      </Text>
    </View>
  );
}
