import { type ReactNode, type RefObject, useDeferredValue, useEffect, useEffectEvent, useMemo, useRef } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { View } from 'react-native';
import { Checkbox } from '../../../components/Checkbox';
import { PlainDateFieldISO } from '../../../components/forms/fieldKit/dateFields';
import { TextAreaField } from '../../../components/forms/fieldKit/textFields';
import { useFormValue } from '../../../components/forms/fieldKit/useFormValue';
import { required } from '../../../components/forms/validators';
import { useIsMobile } from '../../../components/viewport';
import { skipToken, useLiveQuery } from '../../../library/data/liveQueries';
import { type AmountValue, readAmount } from '../../../utils/evaluateExpression';
import { mergeClasses } from '../../../utils/mergeClasses';
import { ServiceComboboxField } from '../../services/ServiceComboboxField';
import { AssignedDoctorComboboxField } from '../../team/AssignedDoctorComboboxField';
import { renderTeethFieldTrigger } from '../../teeth/chart/TeethFieldTrigger';
import { TeethSelectField } from '../../teeth/chart/TeethSelectField';
import { TreatmentLabelsField } from '../labels/TreatmentLabelsField';
import { timeOf, treatmentEndsAtFieldProps, treatmentStartsAtFieldProps } from '../treatmentStatus';
import {
  createBuildTransactionCountAndCurrencyQuery,
  currenciesAfter,
} from './createBuildTransactionCountAndCurrencyQuery';
import { AmountField, CurrencyField } from './PriceFields';
import { ShareField } from './ShareField';
import { type Priced, priceAfter, type ServicePrice } from './servicePrice';
import { DEFAULT_PROFIT_SHARE, FINANCIAL_FIELDS, type TreatmentRecord } from './treatmentRecord';
import { FOREIGN_DOCTOR_ERROR } from './useSaveTreatment';
import { useServicePrice } from './useServicePrice';
import { useShares } from './useShares';
import { useTreatmentFormRights } from './useTreatmentFormRights';

type Field =
  'service' | 'teeth' | 'labels' | 'amount' | 'currency' | 'doctor' | 'profit' | 'expense' | 'start' | 'end' | 'notes';
type Rows = readonly (readonly Field[])[];

const NARROW: Rows = [
  ['service'],
  ['teeth'],
  ['labels'],
  ['amount', 'currency'],
  ['doctor'],
  ['profit'],
  ['expense'],
  ['start', 'end'],
  ['notes'],
];
const WIDE: Rows = [
  ['service', 'teeth'],
  ['amount', 'currency'],
  ['doctor', 'labels'],
  ['profit', 'expense'],
  ['start', 'end'],
  ['notes'],
];

const ROWS_IN_SIGHT = 6;

export const END_BEFORE_START_ERROR = 'تاريخ الانتهاء قبل تاريخ البدء';

type Props = { initialFocusRef: RefObject<{ focus: () => void } | null> };

/** What there is to say about a treatment. It stands in a form that holds a `TreatmentRecord`. */
export function TreatmentRecordFormContent({ initialFocusRef }: Props) {
  const form = useForm<TreatmentRecord>();
  const opened = useFormState({ subscription: { initialValues: true } }).initialValues as TreatmentRecord;
  const serviceId = useFormValue<string>('treatment_type_id');
  const doctorId = useFormValue<string>('assigned_organization_member_id');
  const toothCount = useFormValue<string[]>('involved_teeth')?.length ?? 0;
  const currency = useFormValue<string>('currency');
  const amount = useFormValue<AmountValue>('amount');
  const isMobile = useIsMobile();

  const rights = useTreatmentFormRights(opened);
  const readOnly = !rights.toSave.ok;
  const financials = rights.financialsFor(doctorId);
  const isPriceFixed = readOnly || financials !== 'editable';

  const buildPayments = useMemo(
    () => (opened.id ? createBuildTransactionCountAndCurrencyQuery(opened.id) : skipToken),
    [opened.id],
  );
  const { data: payments } = useLiveQuery(buildPayments, 'treatment-form:payments');
  const currencies = currenciesAfter(payments, opened.currency);

  const service = useServicePrice(serviceId);
  const shares = useShares({ opened, doctorId, isRemembering: !opened.id && financials === 'editable' });

  const reprice = (before: Priced, now: Priced) => {
    const price = priceAfter({ amount, currency }, before, now);
    if (!price || (opened.id && isPriceFixed) || currencies?.includes(price.currency ?? '') === false) return;
    form.batch(() => {
      form.change('amount', readAmount(price.amount));
      form.change('currency', price.currency);
    });
  };
  const priceOfOtherTeeth = useEffectEvent((before: number) => {
    reprice({ service, toothCount: before }, { service, toothCount });
  });
  const pricedTeeth = useRef(toothCount);
  useEffect(() => {
    if (pricedTeeth.current !== toothCount) priceOfOtherTeeth(pricedTeeth.current);
    pricedTeeth.current = toothCount;
  }, [toothCount]);

  const put = (record: TreatmentRecord) =>
    form.batch(() => {
      for (const name of FINANCIAL_FIELDS) form.change(name, record[name]);
    });
  // Given to a doctor whose prices the member can't edit, the treatment keeps what is stored: that is what is shown.
  const entered = useRef<TreatmentRecord>(undefined);
  const showWhatIsKept = useEffectEvent(() => {
    if (!opened.id) return;
    if (financials === 'editable') {
      if (entered.current) put(entered.current);
      entered.current = undefined;
    } else {
      entered.current = form.getState().values;
      put(opened);
    }
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is the change that matters
  useEffect(() => showWhatIsKept(), [financials]);

  const known = readAmount(amount);
  const price = known !== null && currency ? { amount: known, currency } : undefined;
  const isPriceSeen = financials !== 'hidden';

  const fields: Record<Field, ReactNode> = {
    service: (
      <ServiceComboboxField
        ref={initialFocusRef}
        name="treatment_type_id"
        validate={required}
        readOnly={readOnly}
        onChoose={(chosen: ServicePrice) => reprice({ service, toothCount }, { service: chosen, toothCount })}
        testID="treatment-service"
      />
    ),
    teeth: (
      <TeethSelectField
        name="involved_teeth"
        label="الأسنان"
        readOnly={readOnly}
        renderTrigger={renderTeethFieldTrigger}
      />
    ),
    labels: <TreatmentLabelsField name="label_ids" readOnly={readOnly} />,
    amount: isPriceSeen && <AmountField service={service} toothCount={toothCount} readOnly={isPriceFixed} />,
    currency: isPriceSeen && (
      <CurrencyField storedCurrency={opened.currency} possible={currencies} readOnly={isPriceFixed} />
    ),
    doctor: (
      <AssignedDoctorComboboxField
        name="assigned_organization_member_id"
        label="الطبيب المعالج"
        excludeDisabled
        keepMembershipId={opened.assigned_organization_member_id}
        isOffered={({ id }) => rights.toSaveFor(id).ok}
        clearable={rights.toSaveFor(null).ok}
        validate={(id: string) => {
          if (readOnly || rights.toSaveFor(id).ok) return undefined;
          return required(id) ?? FOREIGN_DOCTOR_ERROR;
        }}
        readOnly={readOnly}
        testID="treatment-doctor"
      />
    ),
    profit: isPriceSeen && (
      <ShareField
        name="assigned_organization_member_profit_share"
        label="نسبة الأرباح"
        emptyShare={DEFAULT_PROFIT_SHARE}
        price={price}
        readOnly={isPriceFixed}
        onChoose={shares.chooseProfit}
        testID="treatment-profit-share"
      />
    ),
    expense: isPriceSeen && (
      <ShareField
        name="assigned_organization_member_expense_share"
        label="نسبة النفقات"
        emptyShare={0}
        readOnly={isPriceFixed}
        onChoose={shares.chooseExpense}
        testID="treatment-expense-share"
      >
        <View className="-my-3">
          <Checkbox
            label="مثل نسبة الأرباح"
            isChecked={shares.isSame}
            isDisabled={isPriceFixed}
            onChange={shares.follow}
            testID="treatment-same-share"
          />
        </View>
      </ShareField>
    ),
    start: (
      <PlainDateFieldISO
        name="starts_at"
        label="تاريخ البدء"
        placeholder="لم يُحدَّد"
        isClearable
        readOnly={readOnly}
        {...treatmentStartsAtFieldProps}
        testID="treatment-start"
      />
    ),
    end: (
      <PlainDateFieldISO
        name="ends_at"
        label="تاريخ الانتهاء"
        placeholder="لم يُحدَّد"
        isClearable
        readOnly={readOnly}
        validate={(end: string) => {
          const start = timeOf(form.getFieldState('starts_at')?.value);
          return start !== undefined && (timeOf(end) ?? start) < start ? END_BEFORE_START_ERROR : undefined;
        }}
        {...treatmentEndsAtFieldProps}
        testID="treatment-end"
      />
    ),
    notes: <TextAreaField name="notes" label="ملاحظات" readOnly={readOnly} testID="treatment-notes" />,
  };

  // A phone shows what is in sight first: the rest, below it, is there before anybody can scroll.
  const isWhole = useDeferredValue(true, !isMobile);
  const rows = isMobile ? NARROW : WIDE;
  return (
    <View className={isWhole ? undefined : 'pb-96'}>
      {rows.slice(0, isWhole ? rows.length : ROWS_IN_SIGHT).map((row) => (
        <View key={row.join()} className={mergeClasses('flex-row', isMobile ? 'gap-x-3' : 'gap-x-6')}>
          {row.map(
            (name) =>
              fields[name] && (
                <View
                  key={name}
                  className={mergeClasses('min-w-0 basis-0', isMobile && name === 'amount' ? 'grow-[1.4]' : 'grow')}
                >
                  {fields[name]}
                </View>
              ),
          )}
        </View>
      ))}
    </View>
  );
}
