/*
 * Puts together the fields of the treatment form and decides which of them are shown, locked or
 * required. The rights are computed from the treatment as it was opened, and the access to the
 * price also from the doctor who is chosen at the moment. That access then steers the price, the
 * shares and the four money fields. Choosing a service, teeth or a currency calls back into
 * `useTreatmentPrice`, and moving a share slider into `useShares`. The finished fields go to
 * `TreatmentFormRows`, which places them.
 */
import { type ComponentProps, type RefObject, useState } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { View } from 'react-native';
import { Checkbox } from '#/components/Checkbox';
import { PlainDateFieldISO } from '#/components/forms/fieldKit/dateFields';
import { TextAreaField } from '#/components/forms/fieldKit/textFields';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { required } from '#/components/forms/validators';
import { ServiceComboboxField } from '#/records/services/ServiceComboboxField';
import { AssignedDoctorComboboxField } from '#/records/team/AssignedDoctorComboboxField';
import { renderTeethFieldTrigger } from '#/records/teeth/chart/TeethFieldTrigger';
import { TeethSelectField } from '#/records/teeth/chart/TeethSelectField';
import { TreatmentLabelsField } from '../labels/TreatmentLabelsField';
import { timeOf, treatmentEndsAtFieldProps, treatmentStartsAtFieldProps } from '../status/treatmentStatus';
import { PaidToFormerDoctor } from './PaidToFormerDoctor';
import { AmountField, CurrencyField } from './PriceFields';
import { ShareField } from './ShareField';
import { TreatmentFormRows } from './TreatmentFormRows';
import type { TreatmentRecord } from './treatmentRecord';
import { useKeptFinancials } from './useKeptFinancials';
import { FOREIGN_DOCTOR_ERROR } from './useSaveTreatment';
import { useShares } from './useShares';
import { useTreatmentFormRights } from './useTreatmentFormRights';
import { useTreatmentPrice } from './useTreatmentPrice';

/**
 * Exported as a constant, so that other code can refer to the same message that the end date's
 * validator returns.
 */
export const END_BEFORE_START_ERROR = 'تاريخ الانتهاء قبل تاريخ البدء';

type Props = { initialFocusRef: RefObject<{ focus: () => void } | null> };

/** The fields of a treatment, for a form that holds a `TreatmentRecord`. */
export function TreatmentRecordFormContent({ initialFocusRef }: Props) {
  const form = useForm<TreatmentRecord>();
  // The treatment as it was when the form opened, not as it is edited. The rights, the former
  // doctor and the stored currency are taken from here, so that editing a field does not shift
  // what they are compared with. The subscription is limited to the initial values, so typing in a
  // field does not render everything again through it.
  const opened = useFormState({ subscription: { initialValues: true } }).initialValues as TreatmentRecord;
  // The doctor chosen at the moment, who can differ from the one in `opened`.
  const doctorId = useFormValue<string>('assigned_organization_member_id');
  const startsAt = useFormValue('starts_at');

  const rights = useTreatmentFormRights(opened);
  const readOnly = !rights.toSave.ok;
  // If the form was opened without the price, it stays hidden even when the user gets the permission meanwhile.
  const [wasHidden] = useState(Boolean(opened.id) && rights.financialsFor(doctorId) === 'hidden');
  // Only the hidden state is frozen. Otherwise the access follows the chosen doctor, so it can
  // change while the form is open.
  const financials = wasHidden ? 'hidden' : rights.financialsFor(doctorId);
  // Stricter than `readOnly`: the money fields are also locked when the rest of the treatment can
  // be edited but its price cannot.
  const isPriceFixed = readOnly || financials !== 'editable';
  // The flag is true only for a stored treatment whose price this user cannot edit; for a new one
  // it is false.
  useKeptFinancials(opened, Boolean(opened.id) && financials !== 'editable');
  const { service, toothCount, currencies, price, reprice, changeCurrency, validateAmount, isAmountNeeded } =
    useTreatmentPrice({ opened, isFixed: isPriceFixed });
  // Falsy for a new treatment even if a doctor is already filled in, because nobody has been
  // assigned in a stored record yet.
  const formerDoctorId = opened.id && opened.assigned_organization_member_id;
  // True for a new treatment and for a stored one without a doctor. Replacing doctor A by doctor B
  // in a stored treatment gives false.
  const isFirstDoctor = !formerDoctorId;
  // A first doctor alone is not enough: the flag also needs an editable price, since the shares
  // belong to the money fields.
  const shares = useShares({ opened, doctorId, isFirstDoctor: isFirstDoctor && financials === 'editable' });
  const isPriceSeen = financials !== 'hidden';

  // The four money fields are false while the price is hidden, and their rows or places are then
  // left out. `reprice` is given just the part that changed, either the service or the number of
  // teeth.
  const fields: ComponentProps<typeof TreatmentFormRows>['fields'] = {
    service: (
      <ServiceComboboxField<TreatmentRecord>
        ref={initialFocusRef}
        name="treatment_type_id"
        validate={required}
        readOnly={readOnly}
        onChoose={(chosen) => reprice({ service: chosen })}
        testID="treatment-service"
      />
    ),
    teeth: (
      <TeethSelectField<TreatmentRecord>
        name="involved_teeth"
        label="الأسنان"
        isOptional
        readOnly={readOnly}
        onChoose={(teeth) => reprice({ toothCount: teeth.length })}
        renderTrigger={renderTeethFieldTrigger}
      />
    ),
    labels: <TreatmentLabelsField name="label_ids" readOnly={readOnly} />,
    amount: isPriceSeen && (
      <AmountField
        service={service}
        toothCount={toothCount}
        readOnly={isPriceFixed}
        isOptional={!isAmountNeeded}
        validate={validateAmount}
      />
    ),
    currency: isPriceSeen && (
      <CurrencyField
        storedCurrency={opened.currency}
        possible={currencies}
        readOnly={isPriceFixed}
        onChoose={changeCurrency}
      />
    ),
    doctor: (
      <AssignedDoctorComboboxField<TreatmentRecord>
        name="assigned_organization_member_id"
        label="الطبيب المعالج"
        excludeDisabled
        keepMembershipId={opened.assigned_organization_member_id}
        isOffered={({ id }) => rights.toSaveFor(id).ok}
        isOptional={rights.toSaveFor(null).ok}
        clearable={rights.toSaveFor(null).ok}
        validate={(id: string) => {
          // A form that cannot be edited must not report an error that its user could not correct.
          // The empty choice passes as well if the rights allow saving without a doctor.
          if (readOnly || rights.toSaveFor(id).ok) return undefined;
          // Reached only for a choice that may not be saved. An empty one gets the message of
          // `required`, and a doctor outside the user's rights gets the other.
          return required(id) ?? FOREIGN_DOCTOR_ERROR;
        }}
        readOnly={readOnly}
        helperText={
          opened.id && formerDoctorId && formerDoctorId !== doctorId ? (
            <PaidToFormerDoctor treatmentId={opened.id} doctorId={formerDoctorId} />
          ) : undefined
        }
        testID="treatment-doctor"
      />
    ),
    profit: isPriceSeen && (
      <ShareField
        name="assigned_organization_member_profit_share"
        label="نسبة الأرباح"
        emptyShare={shares.emptyProfit}
        validate={shares.validateProfit}
        captions={['للطبيب', 'للعيادة']}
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
        emptyShare={shares.emptyExpense}
        validate={shares.validateExpense}
        captions={['على الطبيب', 'على العيادة']}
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
      <PlainDateFieldISO<TreatmentRecord>
        name="starts_at"
        label="تاريخ البدء"
        isOptional
        placeholder="لم يُحدَّد"
        tense="noted"
        isClearable
        readOnly={readOnly}
        {...treatmentStartsAtFieldProps}
        testID="treatment-start"
      />
    ),
    end: (
      <PlainDateFieldISO<TreatmentRecord>
        name="ends_at"
        label="تاريخ الانتهاء"
        isOptional
        placeholder="لم يُحدَّد"
        tense="noted"
        start={typeof startsAt === 'string' ? treatmentStartsAtFieldProps.format(startsAt) : null}
        isClearable
        readOnly={readOnly}
        validate={(end: string) => {
          // Read from the form at the time of validation, so that the check uses the current
          // start.
          const start = timeOf(form.getState().values.starts_at);
          // Without a start there is nothing to compare. A missing end is replaced by the start
          // itself, which is not before it, so it passes. With a start of 200, an end of 100 is an
          // error, and an end of 200 is accepted.
          return start !== undefined && (timeOf(end) ?? start) < start ? END_BEFORE_START_ERROR : undefined;
        }}
        {...treatmentEndsAtFieldProps}
        testID="treatment-end"
      />
    ),
    notes: (
      <TextAreaField<TreatmentRecord>
        name="notes"
        label="ملاحظات"
        isOptional
        readOnly={readOnly}
        testID="treatment-notes"
      />
    ),
  };

  return <TreatmentFormRows fields={fields} />;
}
