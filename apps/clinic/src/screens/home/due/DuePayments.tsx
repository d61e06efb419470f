/*
 * Shows a panel of payments that are still owed, read by a live query for the current clinic. The
 * query decides which payments appear, in which order and with what amount; the panel only cuts
 * the list to the number of rows to draw for now. Each row compares its due date with today to
 * word the time and to pick the colour of the amount.
 */
import HandCoins from 'lucide-react-native/icons/hand-coins';
import { ScrollView, View } from 'react-native';
import { useToday } from '#/components/dates/useToday';
import { ShortList } from '#/components/lists/ShortList';
import { useDrawnCount } from '#/components/lists/useDrawnCount';
import { DOT } from '#/components/lists/WholeParts';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { Panel } from '#/components/panels/Panel';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import type { RowOf } from '#/library/data/LiveQuery';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganization } from '#/library/user/organizationContext';
import { useNamelessPatientLabel } from '#/records/appointments/block/useNamelessPatientLabel';
import { NamesakeNumber } from '#/records/patients/namesakes/NamesakeNumber';
import { getFullName } from '#/utils/getFullName';
import { toPlainDate } from '#/utils/plainDates';
import { timeUntil } from '#/utils/timeUntil';
import { NothingInPanel } from '../NothingInPanel';
import { PanelTitle } from '../PanelTitle';
import { createBuildDuePaymentsQuery } from './createBuildDuePaymentsQuery';

/** What patients owe the clinic, and since when or until when. */
export function DuePayments() {
  const { organizationId } = useOrganization();
  const { data, error } = useLiveQuery(createBuildDuePaymentsQuery(organizationId), 'dashboard:due-payments');
  // Runs with 0 while nothing is read yet, because hooks must run in the same order on each
  // render. For the same reason the error is thrown only after this call.
  const drawnCount = useDrawnCount(data?.length ?? 0);
  if (error) throw error;
  // While `data` is undefined the query has not answered, and `isRead` tells this apart from an
  // empty result. `isLast` is measured against the whole list, not the drawn part: with 40
  // payments of which 15 are drawn, the fifteenth keeps its border because more rows follow.
  return (
    <Panel className="shrink grow-0 pb-0">
      <PanelTitle title="الدفعات المستحقة" />
      {!data?.length && (
        <NothingInPanel
          isRead={data !== undefined}
          name="الدفعات المستحقة"
          emptyText="لا دفعات مستحقة"
          emptyDetail="تُحسب هنا الدفعات التي لها تاريخ استحقاق، لا كلّ ما بقي على المرضى"
          icon={HandCoins}
        />
      )}
      {data && data.length > 0 && (
        // Scrolls by itself, so that a long list pushes no other panel out of sight.
        <ScrollView className="max-h-[500px] shrink" contentContainerClassName="pb-2" testID="due-payments">
          <ShortList>
            {data.slice(0, drawnCount).map((payment, index) => (
              <DuePayment key={payment.id} payment={payment} isLast={index === data.length - 1} />
            ))}
          </ShortList>
        </ScrollView>
      )}
    </Panel>
  );
}

/**
 * The row type is derived from the query, so a column removed or renamed there shows up here as a
 * type error.
 */
type Props = { payment: RowOf<typeof createBuildDuePaymentsQuery>; isLast: boolean };

function DuePayment({ payment, isLast }: Props) {
  const { relativeTimeFormatter } = useLocale();
  // Stands in for a missing name only if the payment belongs to a treatment. Without a treatment
  // there is no patient to speak of, and the name stays blank.
  const namelessLabel = useNamelessPatientLabel();
  const today = useToday();
  const { amount, currency, due_at, treatment_type_name: service } = payment;
  // The moment is reduced to a calendar day, so the hour at which a payment falls due plays no
  // part.
  const dueDay = due_at ? toPlainDate(new Date(due_at)) : null;
  // `time` is null in two cases: there is no due date, or the payment is due today. The next line
  // tells them apart by `dueDay`. On 10 March, a payment due on 4 March gives -6 days, which is
  // worded as past and turns the amount negative in style; one due on 10 March reads as today and
  // stays neutral.
  const time = dueDay && timeUntil(dueDay, today);
  const due = dueDay && (time ? relativeTimeFormatter.format(time.value, time.unit) : 'اليوم');
  return (
    <View
      className={`min-h-14 flex-row items-center gap-3 border-outline-100 py-1.5 ${isLast ? '' : 'border-b'}`}
      testID={`due-payment-${payment.id}`}
    >
      <View className="min-w-0 flex-1">
        <View className="flex-row items-center gap-2">
          <SensitiveText numberOfLines={1} className="min-w-0 shrink font-medium">
            {getFullName(payment) || (payment.treatment_id && namelessLabel)}
          </SensitiveText>
          <NamesakeNumber number={payment.patient_number} />
        </View>
        <View className="flex-row">
          {service && (
            <SensitiveText numberOfLines={1} className="shrink text-typography-500 text-xs">
              {service}
            </SensitiveText>
          )}
          {due && (
            <Text className="shrink-0 text-typography-500 text-xs">
              {service && DOT}
              {due}
            </Text>
          )}
        </View>
      </View>
      <StyledCurrency amount={amount} currency={currency} variant={time && time.value < 0 ? 'negative' : 'neutral'} />
    </View>
  );
}
