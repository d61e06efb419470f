/*
 * Warns about each clinic that will be deleted along with the account, and explains how to keep
 * it. Each clinic gets one sentence, assembled from a reason, a fixed middle part and an ending
 * about the other members. A single hint below the boxes applies to all of them.
 */
import { View } from 'react-native';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatCountAr } from '#/utils/arabicCounts';
import { ErrorNote } from './ErrorNote';

/**
 * `isLeftByAll` tells apart the two ways to lose the last owner: the other owners are leaving too,
 * or there was only this one.
 */
export type SoleOwnedOrganization = { id: string; name: string; otherMemberCount: number; isLeftByAll: boolean };

type Props = { organizations: readonly SoleOwnedOrganization[]; scheduled?: boolean };

/** Names the clinics that are deleted because no owner stays in them. */
export function SoleOwnerWarning({ organizations, scheduled = false }: Props) {
  const { locale } = useLocale();
  if (organizations.length === 0) return null;
  // Ends the sentence, including its full stop. With 0 other members it adds just the full stop;
  // with 3 it adds a clause that they will lose access, with the count in brackets.
  const others = (count: number) =>
    count > 0 ? `، ولن يتمكن أعضاء الفريق الطبي فيها (${formatCountAr(count, locale)}) من الوصول إليها.` : '.';
  // Begins the sentence and must not end with a full stop, since the fixed text continues it after
  // a comma.
  const reason = (name: string, isLeftByAll: boolean) =>
    isLeftByAll
      ? `لن يبقى لعيادة «${name}» مالك، لأن غيرك من مالكيها طلب حذف حسابه أيضًا`
      : `أنت المالك الوحيد لعيادة «${name}»`;
  return (
    <View className="gap-3" testID="delete-account-sole-owner-warning">
      {organizations.map(({ id, name, otherMemberCount, isLeftByAll }) => (
        <ErrorNote
          key={id}
          text={`${reason(name, isLeftByAll)}، لذلك ستُحذف العيادة وكل بياناتها (المرضى والمواعيد والمعالجات والفواتير والمرفقات) نهائيًا${others(otherMemberCount)}`}
        />
      ))}
      <Text className="text-sm text-typography-600">
        {scheduled
          ? 'العيادة الآن للقراءة فقط لك ولأعضاء الفريق الطبي حتى موعد الحذف. '
          : 'بعد تأكيد الطلب تصبح العيادة للقراءة فقط لك ولأعضاء الفريق الطبي حتى موعد الحذف. '}
        للإبقاء على العيادة، عيّن أحد أعضاء الفريق الطبي مالكًا لها قبل موعد الحذف.
      </Text>
    </View>
  );
}
