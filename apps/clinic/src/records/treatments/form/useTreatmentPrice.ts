import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { useForm } from 'react-final-form';
import { changeValues } from '#/components/forms/fieldKit/changeValues';
import { fillIn, isEntered } from '#/components/forms/fieldKit/fillIn';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { usePriceInCurrency } from '#/records/money/rates/usePriceInCurrency';
import { createBuildServicePriceQuery } from '#/records/services/createBuildServicePriceQuery';
import { type AmountValue, readAmount } from '#/utils/evaluateExpression';
import {
  createBuildTransactionCountAndCurrencyQuery,
  currenciesAfter,
} from './createBuildTransactionCountAndCurrencyQuery';
import { listedPrice, type Price, type Priced, priceAfter, type ServicePrice } from './servicePrice';
import type { TreatmentRecord } from './treatmentRecord';

/** The clinic's price for a service; undefined until it has loaded. */
const useServicePrice = (serviceId: string | null | undefined): ServicePrice | undefined => {
  const { organizationId } = useOrganization();
  const build = useMemo(
    () => (serviceId ? createBuildServicePriceQuery(organizationId, serviceId) : skipToken),
    [organizationId, serviceId],
  );
  return useLiveQuery(build, 'treatment-form:price').data?.[0];
};

type FilledIn = Price & {
  /**
   * The agreed price from which it was calculated, and for how many teeth that was: a tooth that is added and removed
   * again leaves no trace. Null if the price is the listed one.
   */
  from: { price: Price; toothCount: number } | null;
};

type Options = {
  opened: TreatmentRecord;
  /** The user may not change the price. */
  isFixed: boolean;
};

/** The price of the treatment in the form, and handlers that update it when the service, teeth or currency change. */
export const useTreatmentPrice = ({ opened, isFixed }: Options) => {
  const form = useForm<TreatmentRecord>();
  const [chosenService, setChosenService] = useState<ServicePrice>();
  // Somebody quick chooses the teeth before the price has been read: they must count as well.
  const service = useServicePrice(useFormValue<string>('treatment_type_id')) ?? chosenService;
  const toothCount = useFormValue<string[]>('involved_teeth')?.length ?? 0;
  const amount = useFormValue<AmountValue>('amount');
  const currency = useFormValue<string>('currency');

  const buildPayments = useMemo(
    () => (opened.id ? createBuildTransactionCountAndCurrencyQuery(opened.id) : skipToken),
    [opened.id],
  );
  const { data: payments } = useLiveQuery(buildPayments, 'treatment-form:payments');
  const currencies = currenciesAfter(payments, opened.currency);

  const listed = service && listedPrice(service, toothCount);
  const { convert, amountIn, validate, isNeeded } = usePriceInCurrency(listed, currency);
  const filledIn = useRef<FilledIn>(undefined);
  /** What the form had before teeth were chosen while the price of a stored treatment's service was still being read. */
  const uncounted = useRef<{ amount: AmountValue; toothCount: number }>(undefined);
  const known = readAmount(amount);

  /** Call it when the user has chosen a service or teeth. `formerCount`: the teeth for which the price was entered. */
  const reprice = (chosen: Partial<Priced>, formerCount = toothCount) => {
    if (chosen.service) {
      setChosenService(chosen.service);
      uncounted.current = undefined;
    } else if (!service) {
      uncounted.current ??= { amount, toothCount };
      return;
    }
    const latest = filledIn.current;
    const isFilledIn = latest?.amount === known && latest.currency === currency;
    // A listed price that was filled in still follows the list, even if that has changed since.
    const isListed = isFilledIn && !latest.from && listed && currency;
    const from = (isFilledIn && latest.from) || {
      price: { amount: isListed ? convert(listed, currency) : amount, currency },
      toothCount: formerCount,
    };
    const now = { service, toothCount, ...chosen };
    const price = priceAfter(from.price, { service, toothCount: from.toothCount }, now, convert);
    if (!price || (opened.id && isFixed) || currencies?.includes(price.currency ?? '') === false) return;
    const next = now.service && listedPrice(now.service, now.toothCount);
    const isNextListed = next && price.currency && price.amount === convert(next, price.currency);
    filledIn.current = { ...price, from: isNextListed ? null : from };
    // What was reckoned from a typed price counts as typed.
    const change = isNextListed || !isEntered(form, 'amount') ? fillIn : changeValues;
    change(form, { amount: readAmount(price.amount), currency: price.currency });
  };
  const countTeeth = useEffectEvent(() => {
    const before = uncounted.current;
    uncounted.current = undefined;
    // A price that was typed meanwhile is for all of them.
    if (before && before.amount === amount) reprice({}, before.toothCount);
  });
  const isRead = service !== undefined;
  useEffect(() => {
    if (isRead) countTeeth();
  }, [isRead]);

  return {
    service,
    toothCount,
    /** The currencies that existing payments allow; undefined if there are no payments. */
    currencies,
    price: known !== null && currency ? { amount: known, currency } : undefined,
    reprice,
    /** Call it when the user has chosen another currency. Converts the amount. */
    changeCurrency: (chosen: string) => {
      const next = amountIn(chosen, { amount, currency, isTyped: isEntered(form, 'amount') });
      if (next !== amount) fillIn(form, { amount: readAmount(next) });
    },
    validateAmount: validate,
    isAmountNeeded: isNeeded,
  };
};
