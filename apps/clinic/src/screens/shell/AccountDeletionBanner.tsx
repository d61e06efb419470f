/*
 * Shows a strip with the date on which the user's account will be deleted, and a button that
 * cancels the deletion. The outer component waits for a user id, so the inner one can call its
 * hooks with a definite id. Without a scheduled date nothing is drawn. The outcome of a
 * cancellation is reported by a toast.
 */
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Text } from '#/components/Text';
import { showToast } from '#/components/toast';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useAccountDeletionStatus, useCancelAccountDeletion } from '#/library/user/accountDeletion';
import { useIsDepartingOwner, useOrgLock } from '#/library/user/orgLock';
import { useUser } from '#/library/user/userContext';
import { formatDeletionDateAr } from '#/utils/arabicCounts';

/**
 * Reminds users who requested the deletion of their account, and lets them cancel it. An owner also reads here that the
 * clinic goes: the others may have decided to leave only later.
 */
export default function AccountDeletionBanner() {
  const { userId } = useUser();
  return userId ? <Reminder userId={userId} /> : null;
}

function Reminder({ userId }: { userId: string }) {
  const { locale } = useLocale();
  const { data } = useAccountDeletionStatus(userId);
  const { mutate, isPending } = useCancelAccountDeletion();
  const lock = useOrgLock();
  const isDepartingOwner = useIsDepartingOwner();
  if (!data?.scheduledFor) return null;
  const cancel = () =>
    mutate(undefined, {
      onSuccess: () => showToast({ id: 'deletion-cancelled', text: 'أُلغي حذف حسابك' }),
      onError: () =>
        showToast({ id: 'deletion-not-cancelled', text: 'تعذّر إلغاء الحذف. يرجى إعادة المحاولة.', tone: 'error' }),
    });
  // Takes strings and numbers alike, since it formats both the account's date and the clinic's.
  const write = (date: string | number) => formatDeletionDateAr(new Date(date), locale);
  // Needs both the lock, which holds the clinic's own date, and a departing owner; anybody else
  // gets an empty string. The text begins with a space because it is appended right after the full
  // stop of the first sentence.
  const ownClinic =
    lock && isDepartingOwner
      ? ` وستُحذف هذه العيادة في ${write(lock.scheduledFor)} إذ لن يبقى لها مالك، وهي الآن للقراءة فقط.`
      : '';
  return (
    <View
      role="status"
      testID="account-deletion-banner"
      className="flex-row items-center gap-3 border-error-200 border-b bg-error-100 px-4 py-2"
    >
      <Text className="flex-1 text-error-900 text-sm">
        {`سيُحذف حسابك نهائيًا في ${write(data.scheduledFor)}.${ownClinic}`}
      </Text>
      <Button size="sm" variant="outline" isLoading={isPending} onPress={cancel} testID="cancel-account-deletion">
        <ButtonText>إلغاء الحذف</ButtonText>
      </Button>
    </View>
  );
}
