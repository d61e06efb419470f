import { useRouter } from 'expo-router';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useCan } from '#/library/permissions/useCan';
import { useIsDepartingOwner, useOrgLock } from '#/library/user/orgLock';
import { formatDeletionDateAr } from '#/utils/arabicCounts';

/** Explains to the members of a clinic that will be deleted with its owner's account why it is read-only. */
export function OrgPendingDeletionBanner() {
  const { locale } = useLocale();
  const lock = useOrgLock();
  const isDepartingOwner = useIsDepartingOwner();
  const { ok: mayHaveCopy } = useCan({ on: 'org_backups', action: 'read' });
  const router = useRouter();
  if (!lock || isDepartingOwner) return null;
  return (
    <View
      role="alert"
      testID="org-pending-deletion-banner"
      className="flex-row items-center gap-3 border-error-200 border-b bg-error-100 px-4 py-2"
    >
      <Text className="flex-1 text-error-900 text-sm">
        {`ستُحذف هذه العيادة نهائيًا في ${formatDeletionDateAr(new Date(lock.scheduledFor), locale)} لأن مالكها الوحيد طلب حذف حسابه، وهي الآن للقراءة فقط.`}
      </Text>
      {mayHaveCopy && (
        <Button
          size="sm"
          variant="outline"
          testID="org-pending-deletion-banner-backups"
          onPress={() => router.push('/settings/backups')}
        >
          <ButtonText>النسخ الاحتياطي</ButtonText>
        </Button>
      )}
    </View>
  );
}
