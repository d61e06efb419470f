/*
 * Shows how a patient's credit would pay their debts, and lets the user leave treatments out.
 * Balances and payable treatments are loaded separately, then joined: debts are filtered, the
 * credit is spread over them, and the parts are summed for each row. The only state kept here is
 * the set of excluded treatments; a toggle changes it and the whole distribution is computed
 * again. Nothing is saved here. The allocations are handed out through `allocationsRef`, whose
 * reader has to treat null as not ready.
 */
import { getPositiveBalanceEntries, hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import HandCoins from 'lucide-react-native/icons/hand-coins';
import { type RefObject, useCallback, useEffect, useLayoutEffect, useMemo, useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { useDrawnCount } from '#/components/lists/useDrawnCount';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { Text } from '#/components/Text';
import { useIsMobile } from '#/components/viewport';
import { useSystemStatus } from '#/library/data/liveQueries';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { conversionFactor } from '#/records/money/rates/conversionFactor';
import { useCurrencyRateMatrix } from '#/records/money/rates/useCurrencyRateMatrix';
import { NON_OWN_TREATMENT_PAYMENT_DENIED, useTreatmentTransactionGates } from '#/records/treatments/transactionGates';
import { CrossCurrencyTreatmentRow } from '../CrossCurrencyTreatmentRow';
import { type CreditAllocation, settleCreditAcrossTreatments } from './settleCreditAcrossTreatments';
import { usePatientBalance } from './usePatientBalance';
import { usePayableTreatments } from './usePayableTreatments';

/** The allocations on screen; null while they may still change because data is loading. */
export type AllocationsRef = RefObject<readonly CreditAllocation[] | null>;

type Props = { organizationId: string; patientProfileId: string; allocationsRef: AllocationsRef };

const NOTHING_LEFT = 'لا يبقى لها رصيد. ألغِ تحديد معالجة أخرى لتُدفع هذه.';

/**
 * Groups the parts by treatment, since one treatment can be paid from credit in several
 * currencies. The sum uses the treatment's currency, the only one the parts share: parts worth 60
 * and 40 give an amount of 100 with two parts.
 */
const sumByTreatment = (allocations: readonly CreditAllocation[]) => {
  const sums = new Map<string, { amount: number; parts: CreditAllocation[] }>();
  for (const part of allocations) {
    const { amount, parts } = sums.get(part.treatmentId) ?? { amount: 0, parts: [] };
    sums.set(part.treatmentId, { amount: amount + part.amountInTreatmentCurrency, parts: [...parts, part] });
  }
  return sums;
};

/** A patient's credit, spread over what they owe, with a checkbox for each treatment. */
export function CreditSettlementBody({ organizationId, patientProfileId, allocationsRef }: Props) {
  const { balancesByCurrency, ...credit } = usePatientBalance(patientProfileId);
  const { items, isComplete, hasMore, loadMore, error, reload } = usePayableTreatments({
    patientProfileId,
    organizationId,
  });
  const defaultCurrency = useDefaultCurrency();
  const { height } = useWindowDimensions();
  const isMobile = useIsMobile();
  const { canAddFor } = useTreatmentTransactionGates();
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  // Keeps what was unchecked, not what is checked, so treatments that arrive with later pages take
  // part from the start.
  const [excluded, setExcluded] = useState<ReadonlySet<string>>(new Set());

  // Treatments with nothing left to pay are dropped. One without a currency counts in the clinic's
  // default, so the steps below can rely on having one.
  const owing = useMemo(
    () =>
      items
        .filter(({ remaining_amount }) => hasPositiveAmount(remaining_amount))
        .map((treatment) => ({ ...treatment, currency: treatment.currency || defaultCurrency })),
    [items, defaultCurrency],
  );
  // Limits only the drawing. The credit is spread over all of `owing`, so a treatment whose row is
  // not drawn yet can already have a share.
  const drawnCount = useDrawnCount(owing.length);
  // Covers the currencies of both credit and debts, each once. Sorting makes the list independent
  // of the order in which treatments load.
  const currencies = useMemo(
    () => [...new Set([...Object.keys(balancesByCurrency), ...owing.map(({ currency }) => currency)])].sort(),
    [balancesByCurrency, owing],
  );
  const rateOf = useCurrencyRateMatrix(organizationId, currencies);
  // Null means that no conversion is known. Rows count it as 0, so credit in that currency can't
  // fund them.
  const factor = useCallback(
    (from: string, to: string) => conversionFactor(from, to, rateOf(from, to)) ?? null,
    [rateOf],
  );
  // Excluded treatments, and those the user may not add payments for, are removed before the
  // credit is spread, so that it moves on to the others. With 50 of credit and two debts of 40 in
  // the same currency, the first gets 40 and the second 10; without the first, the second gets 40
  // and 10 stays.
  const { allocations, remainingBalanceByCurrency } = useMemo(
    () =>
      settleCreditAcrossTreatments({
        balancesByCurrency,
        treatments: owing.filter(
          ({ id, assigned_organization_member_id }) => !excluded.has(id) && canAddFor(assigned_organization_member_id),
        ),
        factor,
      }),
    [balancesByCurrency, owing, excluded, canAddFor, factor],
  );
  const applied = useMemo(() => sumByTreatment(allocations), [allocations]);

  // True only when no input is still loading. Until then a further page or balance could change
  // who gets what.
  const isSettled = isSynced && isComplete && !credit.isLoading && !credit.error;
  // A layout effect runs before the screen is painted, so the ref already matches the rows when
  // the user sees them.
  useLayoutEffect(() => {
    allocationsRef.current = isSettled ? allocations : null;
  }, [allocationsRef, isSettled, allocations]);

  // Both lists of balances are sorted by currency code, so a currency doesn't change places
  // between the top and the bottom.
  const available = getPositiveBalanceEntries(balancesByCurrency).sort(([one], [other]) => one.localeCompare(other));
  const left = getPositiveBalanceEntries(remainingBalanceByCurrency).sort(([one], [other]) => one.localeCompare(other));
  const hasCredit = available.length > 0;
  // Load all pages: credit first pays the debts in its own currency, wherever they are in the list.
  useEffect(() => {
    if (hasCredit && hasMore) void loadMore();
  }, [hasCredit, hasMore, loadMore]);

  // Comes before the other states, because a failed read must not look like a patient without
  // debts. Either failure is enough, and the retry reads both again. Hooks must stay above this
  // line, since the returns from here on are conditional.
  if (error || credit.error) {
    return (
      <NonIdealState
        variant="compact"
        className="p-6"
        title="تعذّرت قراءة المعالجات"
        subtitle="لم يتغيّر شيء في رصيد المريض."
        action={{ label: 'إعادة المحاولة', onPress: () => Promise.all([reload(), credit.refresh()]) }}
      />
    );
  }
  // Before the first sync has completed, credit that was already used would seem to be available.
  if (!isSynced) return <FirstSyncState variant="compact" name="المعاملات" />;
  // Waits for `isSettled`: an empty list that is still loading doesn't mean that there is nothing
  // to settle.
  if (isSettled && (owing.length === 0 || !hasCredit)) {
    return (
      <NonIdealState
        variant="compact"
        direction="horizontal"
        className="p-6"
        icon={stateIcon(HandCoins)}
        title="لا يوجد ما يُسوّى"
        subtitle="لا يملك هذا المريض رصيدًا قابلًا للتطبيق على مبالغ مستحقّة."
      />
    );
  }

  // Builds a new Set each time, because React skips the update when it gets the same object back.
  const toggle = (id: string, isChecked: boolean) =>
    setExcluded((before) => new Set(isChecked ? [...before].filter((other) => other !== id) : [...before, id]));
  const drawRow = (treatment: (typeof owing)[number], index: number) => {
    const { id, currency, remaining_amount } = treatment;
    const total = treatment.amount ?? 0;
    // Looks at the credit there was at first, not at what is left. So a row whose credit went to
    // others still counts as fundable and can say why it gets nothing.
    const isFundable = available.some(([funding]) => (factor(funding, currency) ?? 0) > 0);
    // The same check as in the distribution. Such a treatment is still listed, but disabled and
    // without a share.
    const isAllowed = canAddFor(treatment.assigned_organization_member_id);
    const { amount, parts } = applied.get(id) ?? { amount: 0, parts: [] };
    // An excluded row stays enabled if it is fundable and allowed, even when no credit is left, so
    // that it can be checked again.
    const isExcluded = excluded.has(id);
    // The treatments before it use up the credit. Its checkbox is checked again as soon as one of them leaves some.
    const isLeftOut = !isExcluded && isFundable && isAllowed && !hasPositiveAmount(amount);
    const [only] = parts;
    // A rate can be shown only for a single part in another currency. With two parts there is no
    // one rate, and the row shows their sum in the treatment's currency.
    const isConverted = parts.length === 1 && only && only.fundingCurrency !== currency;
    return (
      <CrossCurrencyTreatmentRow
        key={id}
        tone="credit"
        variant={index % 2 === 1 ? 'odd' : 'even'}
        treatmentId={id}
        treatmentName={treatment.treatment_type_name}
        notes={treatment.notes}
        toothIdsArray={treatment.tooth_ids_array}
        treatmentCurrency={currency}
        allocatedInTreatmentCurrency={amount}
        total={total}
        paidSoFar={total - remaining_amount}
        isChecked={!isExcluded && isFundable && isAllowed && !isLeftOut}
        isDisabled={!isFundable || !isAllowed || isLeftOut}
        disabledReason={isLeftOut ? NOTHING_LEFT : isFundable ? NON_OWN_TREATMENT_PAYMENT_DENIED : null}
        isIndeterminate={hasPositiveAmount(amount) && hasPositiveAmount(remaining_amount - amount)}
        onToggle={(isChecked) => toggle(id, isChecked)}
        conversion={
          isConverted
            ? {
                fundingCurrency: only.fundingCurrency,
                fundingAmount: only.amountInFundingCurrency,
                rateState: rateOf(only.fundingCurrency, currency),
              }
            : null
        }
      />
    );
  };

  // The height follows the window, not the number of rows: in a window 1000 high it is 760 on
  // mobile and 520 elsewhere. Longer lists scroll inside it.
  return (
    <View className="min-h-0 shrink" style={{ height: height * (isMobile ? 0.76 : 0.52) }}>
      {hasCredit && (
        <View className="gap-2 px-4 pt-1 pb-3">
          <Balances label="الرصيد المتاح:" entries={available} size="lg" />
          <Text className="text-sm text-typography-600">
            سيُطبَّق رصيد المريض على المعالجات المستحقّة التالية. ألغِ تحديد أيّ معالجة لاستثنائها.
          </Text>
        </View>
      )}
      <ResponsiveLayerScrollView className="grow">{owing.slice(0, drawnCount).map(drawRow)}</ResponsiveLayerScrollView>
      {isSettled && (
        <View className="border-outline-200 border-t px-4 py-3">
          {left.length > 0 ? (
            <Balances label="الرصيد المتبقّي بعد التسوية:" entries={left} size="sm" />
          ) : (
            <Text className="text-sm">لن يتبقّى أيّ رصيد بعد هذه التسوية.</Text>
          )}
        </View>
      )}
    </View>
  );
}

type BalancesProps = { label: string; entries: readonly [currency: string, amount: number][]; size: 'sm' | 'lg' };

/**
 * The currency serves as the key, so each may occur only once in `entries`.
 */
const Balances = ({ label, entries, size }: BalancesProps) => (
  <View className="flex-row items-center justify-between gap-3">
    <Text className="text-sm">{label}</Text>
    <View className="shrink flex-row flex-wrap justify-end gap-x-4">
      {entries.map(([currency, amount]) => (
        <StyledCurrency key={currency} amount={amount} currency={currency} variant="credit" size={size} bold />
      ))}
    </View>
  </View>
);
