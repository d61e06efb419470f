/*
 * Tells a clinic's members that it is read-only, when it will be deleted and why. The exported
 * component decides from the lock and the reader's own standing whether there is anything to say.
 * Only then does it mount the inner one, so the member query and the permission check run just for
 * those readers. The inner one derives the reason from the member list, and adds a button to the
 * backups for readers who may open them.
 */
import { useRouter } from 'expo-router';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Text } from '#/components/Text';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { useIsDepartingOwner, useOrgLock } from '#/library/user/orgLock';
import { createBuildOrganizationMembersQuery } from '#/library/user/queries';
import { formatDeletionDateAr } from '#/utils/arabicCounts';

/** Explains to the members of a clinic that will be deleted with its owners' accounts why it is read-only. */
export default function OrgPendingDeletionBanner() {
  const lock = useOrgLock();
  const isDepartingOwner = useIsDepartingOwner();
  return lock && !isDepartingOwner ? <Explanation date={new Date(lock.scheduledFor)} /> : null;
}

function Explanation({ date }: { date: Date }) {
  const { locale } = useLocale();
  const { organizationId } = useOrganization();
  const { data: members } = useLiveQuery(createBuildOrganizationMembersQuery(organizationId), 'organization:members');
  const { ok: mayHaveCopy } = useCan({ on: 'org_backups', action: 'read' });
  const router = useRouter();
  // The reason depends on the number of owners, so nothing is shown before the members have
  // loaded: an empty list would claim a sole owner.
  if (!members) return null;
  // Disabled members don't count, and `roles` may be null. With two owners of whom one is
  // disabled, the count is 1 and the text speaks of the only owner.
  const owners = members.filter(({ roles, disabled_at }) => !disabled_at && roles?.includes('owner'));
  const reason = owners.length > 1 ? 'مالكيها طلبوا حذف حساباتهم' : 'مالكها الوحيد طلب حذف حسابه';
  return (
    <View
      role="alert"
      testID="org-pending-deletion-banner"
      className="flex-row items-center gap-3 border-error-200 border-b bg-error-100 px-4 py-2"
    >
      <Text className="flex-1 text-error-900 text-sm">
        {`ستُحذف هذه العيادة نهائيًا في ${formatDeletionDateAr(date, locale)} لأن ${reason}، وهي الآن للقراءة فقط.`}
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
