/*
 * Lays out the money summary at the top of a patient's or a treatment's ledger from the `money` it
 * is given. Overpayments could appear twice, in the balance cards and in the credit card, so the
 * two are compared first. If the balance already tells the same amounts, the credit card is left
 * out and only its conversion button remains, below the cards.
 */
import { roundToCents } from '@quorvelane/domain/currencies';
import { View } from 'react-native';
import { RightsNote } from '#/components/permissions/RightsNote';
import { FilteredCaption } from '#/components/summary/FilteredCaption';
import { InlineAction } from '#/components/summary/InlineAction';
import { BalanceCards } from '../patientBalance/BalanceCards';
import { getNetBalance } from '../patientBalance/balanceState';
import { ConvertOverpayments, PatientCreditCard } from './PatientCreditCard';
import type { PatientMoney } from './usePatientMoney';

const LABELS = { total: 'الإجمالي', paid: 'المدفوع', remaining: 'المتبقي', overpaid: 'مدفوع زيادة' };

/** Whether the balance cards already show exactly the overpaid amounts, so that a credit card would repeat them. */
const isShownByBalance = ({ credit, balances, filters }: PatientMoney) =>
  credit !== null &&
  credit.credit.length === 0 &&
  !filters &&
  Object.entries(credit.overpayments.totalsByCurrency).every(([code, excess]) =>
    balances.some(
      ({ currency, balance }) =>
        currency === code && roundToCents(getNetBalance(balance).overpaid) === roundToCents(excess),
    ),
  );

/** The patient's total, paid and remaining amounts, and credit; on a treatment's page, only those of the treatment. */
export function PatientBalanceCards({ money }: { money: PatientMoney }) {
  const { patientId, treatmentId, balances, credit, filters, clearFilters, readsOthers } = money;
  // Two treatments in one currency can offset each other: 130 paid of 100 and 0 paid of 50 give a
  // balance of 130 of 150, with nothing overpaid, while the excess is 30. The amounts differ, so
  // the credit card stays. Without credit, overpayments or filters this is true, since `every`
  // holds for an empty list, and no empty card is drawn.
  const isShown = isShownByBalance(money);
  return (
    <View className="border-outline-200 py-0.5 md:border-b">
      {filters && (
        <View className="flex-row items-center gap-4 px-edge pt-2.5 pb-1">
          <FilteredCaption testID="patient-balance-filtered" />
          <InlineAction onPress={clearFilters} className="mt-0" testID="patient-balance-clear-filters">
            إزالة التصفية
          </InlineAction>
        </View>
      )}
      <BalanceCards
        balances={balances}
        labels={LABELS}
        period={filters?.startDate || filters?.endDate ? { end: filters.endDate } : null}
        testID="patient-balance"
      >
        {credit && !isShown && <PatientCreditCard patientId={patientId} state={credit} />}
      </BalanceCards>
      {credit && isShown && (
        <View className="items-start px-edge pb-2.5">
          <ConvertOverpayments patientId={patientId} state={credit} />
        </View>
      )}
      {!readsOthers && !treatmentId && balances.length > 0 && <RightsNote text="تشمل هذه المبالغ معالجاتك وحدها" />}
    </View>
  );
}
