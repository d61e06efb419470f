/*
 * Tells how many of a member's treatments are overpaid and by how much in each currency, with
 * possible causes and a button that leads to them. The outer component decides from the filters
 * whether to mount the inner one, which runs the summary query and words the result.
 */
import { useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { NOT_IN_BALANCE, OverpaidAlert } from '#/screens/transactions/accounts/OverpaidAlert';
import { createBuildMemberOverpaidSummaryQuery } from './createBuildMemberOverpaidSummaryQuery';
import type { MemberTreatmentsOptions } from './memberTreatments';
import { treatmentsCountText } from './treatmentsCountText';

/**
 * The basis of the share decides the middle causes: a share of the whole price changes with the
 * price or a discount, while a share of the money received changes with the patient's payments.
 */
const causesOf = (includeUnrealized: boolean) => [
  'خُفّضت نسبة أرباح الطبيب المعالج بعد الدفع له.',
  'سُجّلت نفقات على المعالجة (كتكلفة عمل مخبري) بعد الدفع للطبيب، وهو يتحمّل جزءًا منها.',
  ...(includeUnrealized
    ? ['خُفّض مبلغ المعالجة أو أُضيف إليها خصم بعد الدفع للطبيب.', 'مبلغ المعالجة صفر أو لم يُدخَل بعد.']
    : [
        'دُفع للطبيب قبل أن يسدّد المريض كامل المبلغ، وتزول الزيادة حين يسدّده.',
        'حُذفت إحدى دفعات المريض أو خُفّضت أو استُردّت بعد الدفع للطبيب.',
      ]),
  'سُجّلت دفعة للطبيب على المعالجة الخطأ، أو بمبلغ خاطئ، أو مرّتين.',
  'دُفع للطبيب بعملة أخرى وحُوّلت بسعر صرف يجعل المبلغ أكبر بعملة المعالجة.',
];

type Props = MemberTreatmentsOptions & { isViewingSelf: boolean; onShowOverpaid: () => void };

/** Warns that shares of some listed treatments are overpaid. Absent where the list is filtered by these already. */
export const MemberOverpaidAlert = (props: Props) =>
  !props.filters.paymentStatuses?.includes('overpaid') && <Alert {...props} />;

/**
 * A component of its own, so that the query does not run at all while the alert is left out.
 */
function Alert({ memberId, includeUnrealized, filters, isViewingSelf, onShowOverpaid }: Props) {
  const { numberFormatter } = useLocale();
  const build = useMemo(
    () => createBuildMemberOverpaidSummaryQuery(memberId, includeUnrealized, filters),
    [memberId, includeUnrealized, filters],
  );
  // `canWait`, since the query adds up all of the member's money: the list and the balance come first.
  const { data = [] } = useLiveQuery(build, 'member:overpaid', { canWait: true });
  // Also covers the time before the first result, when `data` falls back to an empty list.
  if (data.length === 0) return null;
  // There is one row per currency. Counts can be added up across them, but the amounts stay apart:
  // 2 treatments in USD and 1 in EUR give a count of 3 and two amounts.
  const count = treatmentsCountText(
    data.reduce((sum, row) => sum + row.count, 0),
    numberFormatter.format,
  );
  // `before` ends with an opening bracket, so the text in `after` has to close it.
  return (
    <OverpaidAlert
      testIDPrefix="member"
      before={`${isViewingSelf ? 'قُبض لك أكثر من مستحقاتك' : 'دُفع للطبيب أكثر من مستحقاته'} في ${count} (`}
      amounts={data.map(({ currency, overpaid }) => ({ currency: currency ?? '', amount: overpaid }))}
      after={
        filters.paymentStatuses?.length
          ? NOT_IN_BALANCE
          : `)، وهذه الزيادة مخصومة من ${isViewingSelf ? 'مستحقاتك' : 'مستحقاته'} في البطاقات أعلاه. `
      }
      why={{
        title: 'لماذا دُفع أكثر من المستحقات؟',
        causes: causesOf(includeUnrealized),
        advice: 'راجع المعالجات بزرّ «عرض المعالجات المدفوعة بزيادة»، ثم صحّح الدفعة أو بيانات المعالجة.',
      }}
      actionLabel="عرض المعالجات المدفوعة بزيادة"
      onAction={onShowOverpaid}
    />
  );
}
