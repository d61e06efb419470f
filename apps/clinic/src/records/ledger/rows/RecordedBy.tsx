/*
 * Tells who added a transaction and on which day, as far as that says something new. The two parts
 * are independent: the person depends on the clinic's setting in `useMoneyList`, the day on the
 * row's own dates.
 */
import { isSameDay } from 'date-fns';
import { View } from 'react-native';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useShortDate } from '#/library/locale/useShortDate';
import { DoctorFace } from '#/records/team/DoctorFace';
import { getFullName } from '#/utils/getFullName';
import type { TransactionListRow } from '../list/TransactionListRow';
import { useMoneyList } from './moneyList';

/** Who recorded money, and when, if that was not on the day on which it was paid. */
export function RecordedBy({ row }: { row: TransactionListRow }) {
  const shortDate = useShortDate();
  const { hasCreators } = useMoneyList();
  const { created_at: recordedAt, paid_at: paidAt } = row;
  // Compares calendar days, not hours: paid on 2 May and recorded on 3 May counts, whichever comes
  // first. An unpaid row has no day to compare, so it gets no date.
  const isLater = recordedAt && paidAt && !isSameDay(recordedAt, paidAt);
  const name = getFullName({ first_name: row.created_by_first_name, last_name: row.created_by_last_name });
  // Without this, an empty box with a border would remain.
  if (!hasCreators && !isLater) return null;
  return (
    <View className="gap-1 border-outline-100 border-b px-edge pt-1 pb-2">
      {hasCreators && (
        <View className="flex-row items-center gap-1.5">
          <Text className="text-typography-500 text-xs">أضافها</Text>
          {name !== '' && <DoctorFace userId={row.created_by_user_id} name={name} />}
          <SensitiveText className="text-typography-700 text-xs">{name || '(مجهول الاسم)'}</SensitiveText>
        </View>
      )}
      {isLater && <Text className="text-typography-500 text-xs">سُجّلت في {shortDate(recordedAt)}</Text>}
    </View>
  );
}
