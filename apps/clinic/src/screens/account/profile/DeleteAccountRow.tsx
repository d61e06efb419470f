/*
 * Shows the row at the end of the profile that leads to the deletion page. Its subtitle comes from
 * the same deletion status that the page uses, so both agree on whether a deletion is scheduled.
 */
import UserX from 'lucide-react-native/icons/user-x';
import { View } from 'react-native';
import { Icon } from '#/components/Icon';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useAccountDeletionStatus } from '#/library/user/accountDeletion';
import { useUser } from '#/library/user/userContext';
import { formatDaysAr } from '#/utils/arabicCounts';

/** Links to the deletion of the account, and says when it is due if it is scheduled. */
export function DeleteAccountRow() {
  const { locale } = useLocale();
  const { data } = useAccountDeletionStatus(useUser().userId);
  // Null also while the status is loading or couldn't be loaded, so the row then shows its general
  // text and still links. Zero days is not null: a deletion due now is still announced as
  // scheduled.
  const days = data?.state === 'scheduled' ? data.daysRemaining : null;
  return (
    <View className="overflow-hidden rounded-lg border border-error-300">
      <ListDetailItem
        testID="profile-delete-account"
        media={<Icon as={UserX} className="size-5 text-error-600" />}
        main={<Text className="font-medium text-error-600">حذف الحساب</Text>}
        wrapMainWithText={false}
        sub={days === null ? 'حذف حسابك وبياناتك الشخصية نهائيًا' : `سيُحذف حسابك بعد ${formatDaysAr(days, locale)}`}
        navigates
        href="/settings/delete-account"
        push
      />
    </View>
  );
}
