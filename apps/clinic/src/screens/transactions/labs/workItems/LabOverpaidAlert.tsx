/*
 * Warns about lab work that was paid more than its cost, within the filters of the list. The
 * summary query gives rows by currency; their counts are added into one number, while the amounts
 * stay apart, as sums in different currencies can't be added.
 */
import { useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { LabWorkItemsFilters } from '#/records/labs/labAccount/labWorkItemsFilters';
import { NOT_IN_BALANCE, OverpaidAlert } from '#/screens/transactions/accounts/OverpaidAlert';
import { sayCount } from '#/utils/sayCount';
import { createBuildLabOverpaidSummaryQuery } from './createBuildLabOverpaidSummaryQuery';

/**
 * The first two forms say the number in the word itself. `two` is in the genitive, so the forms
 * fit only after a noun such as the one in `before`.
 */
const WORKS = {
  one: 'عمل مخبري واحد',
  two: 'عملين مخبريين',
  few: 'أعمال مخبرية',
  many: 'عملًا مخبريًا',
  other: 'عمل مخبري',
};

const WHY = {
  title: 'لماذا دُفع أكثر من التكلفة؟',
  causes: [
    'خُفّضت تكلفة العمل المخبري بعد الدفع للمخبر.',
    'تكلفة العمل المخبري صفر أو لم تُدخَل بعد.',
    'سُجّلت دفعة للمخبر على العمل المخبري الخطأ، أو بمبلغ خاطئ، أو مرّتين.',
    'دُفع للمخبر بعملة أخرى وحُوّلت بسعر صرف يجعل المبلغ أكبر بعملة العمل المخبري.',
  ],
  advice: 'راجع الأعمال بزرّ «عرض الأعمال المدفوعة بزيادة»، ثم صحّح الدفعة أو تكلفة العمل المخبري.',
};

type Props = { labId: string; filters: LabWorkItemsFilters; onShowOverpaid: () => void };

/** Warns that some of the listed work is overpaid. Absent where the list is filtered by overpaid work already. */
export const LabOverpaidAlert = (props: Props) =>
  !props.filters.paymentStatuses?.includes('overpaid') && <Alert {...props} />;

/**
 * A component of its own, so that the query doesn't run at all while the wrapper leaves the alert
 * out.
 */
function Alert({ labId, filters, onShowOverpaid }: Props) {
  const { numberFormatter } = useLocale();
  // Depends on the identity of `filters`: a new but equal object builds a new query.
  const build = useMemo(() => createBuildLabOverpaidSummaryQuery(labId, filters), [labId, filters]);
  // `canWait`, since the query adds up all that the lab was paid: the list and the balance come first.
  const { data = [] } = useLiveQuery(build, 'lab:overpaid', { canWait: true });
  // Also covers the time before the first result, when `data` falls back to an empty list.
  if (data.length === 0) return null;
  // With 2 works in one currency and 1 in another, the text speaks of 3.
  const count = data.reduce((sum, row) => sum + row.count, 0);
  // The amounts stand between `before`, which opens a bracket, and `after`. Under a payment status
  // filter the text about the balance is swapped for `NOT_IN_BALANCE`.
  return (
    <OverpaidAlert
      testIDPrefix="lab"
      before={`دُفع للمخبر أكثر من تكلفة ${sayCount(count, WORKS, numberFormatter.format)} (`}
      amounts={data.map(({ currency, overpaid }) => ({ currency: currency ?? '', amount: overpaid }))}
      after={filters.paymentStatuses?.length ? NOT_IN_BALANCE : ')، وهذه الزيادة مخصومة من المتبقّي في البطاقات أعلاه. '}
      why={WHY}
      actionLabel="عرض الأعمال المدفوعة بزيادة"
      onAction={onShowOverpaid}
    />
  );
}
