/*
 * The hook builds the form's `save` callback and hands it to `useSaveRecord`. Values with an id
 * update the stored item with its changed columns, once `agreesToCost` has compared the new cost
 * with the payments. Values without an id create an item, after the user's answer to the pricing
 * offer is known. `save` resolves to null if the user declines the new cost, and otherwise to
 * values that carry the item's id.
 */
import { useConfirmAsync } from '#/components/alert/useConfirm';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { useAmountText } from '#/components/money/useAmountText';
import { useSystem } from '#/library/data/liveQueries';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { useTracking } from '#/library/tracking/useTracking';
import { useToothPricingSuggestion } from '#/records/treatments/useToothPricingSuggestion';
import { readAmount } from '#/utils/evaluateExpression';
import { sumLabWorkItemPayments } from '../labWorkPayments';
import { submitLabWorkItem } from '../submitLabWorkItem';
import { type LabWorkRecord, labWorkChanges } from './labWorkRecord';
import { currenciesOfCostChange, questionForPaidCost } from './paidCost';

const failures = {
  notStored: 'حدث خطأ أثناء حفظ العمل المخبري. بقي ما أدخلته كما هو',
  incomplete: 'حُفظ العمل المخبري، لكن تعذّر إكمال ما بعده',
};

type Options = { treatmentId: string; toothCount: number; keepCost: boolean; onClose: () => void };

/** The submit handler of the lab work form. */
export const useSaveLabWork = ({ treatmentId, toothCount, keepCost, onClose }: Options) => {
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  const amountText = useAmountText();
  const { offerForLabWork } = useToothPricingSuggestion();
  const defaultCurrency = useDefaultCurrency();
  const confirm = useConfirmAsync();

  // Resolves to true if saving may go on. Payments are summed only if the amount or currency
  // changes, and the user is asked only if those sums no longer fit: with 100 paid, lowering 120
  // to 80 asks, lowering it to 100 does not.
  const agreesToCost = async (itemId: string, opened: LabWorkRecord, values: LabWorkRecord) => {
    const costOf = ({ cost_amount, cost_currency }: LabWorkRecord) => ({
      amount: cost_amount,
      currency: cost_currency,
    });
    const change = { stored: costOf(opened), entered: costOf(values), defaultCurrency };
    const currencies = currenciesOfCostChange(change);
    if (!currencies) return true;
    const paidIn = async (currency: string) => ({
      currency,
      amount: await sumLabWorkItemPayments(db, itemId, currency),
    });
    // If only the amount changes, both entries are in the same currency and hold the same kind of
    // sum.
    const paid = { before: await paidIn(currencies.before), after: await paidIn(currencies.after) };
    const question = questionForPaidCost(values.cost_amount, paid, amountText);
    return !question || confirm({ ...question, isDestructive: true, deletesNothing: true });
  };

  const save = async (values: LabWorkRecord, opened: LabWorkRecord): Promise<LabWorkRecord | null> => {
    const { lab_work_item_id: itemId, lab_service_id: serviceId, lab_id: labId } = values;
    const shared = { treatmentId, defaultCurrency };
    if (itemId) {
      // The question must come before the write, so that declining leaves the stored item
      // untouched.
      if (!keepCost && !(await agreesToCost(itemId, opened, values))) return null;
      await submitLabWorkItem(db, {
        ...shared,
        values: labWorkChanges(opened, values),
        labWorkItemId: itemId,
        keepCost,
      });
      trackEvent('lab_work:updated', { labWorkItemId: itemId, treatmentId });
      return values;
    }
    // The entered cost may be arithmetic, such as `50*2`, or empty, which counts as 0. The offer
    // and the tracked event need a number.
    const amount = readAmount(values.cost_amount) ?? 0;
    const currency = values.cost_currency || defaultCurrency;
    // The offer is awaited while the arguments are built, so it is settled before the item is
    // stored.
    const { labWorkItemId } = await submitLabWorkItem(db, {
      ...shared,
      values: labWorkChanges({}, values),
      adoptToothPricing: await offerForLabWork(serviceId, { amount, currency, toothCount }),
    });
    trackEvent('lab_work:created', { labWorkItemId, treatmentId, labId, amount, currency });
    // With the new id, saving these values again takes the update branch above.
    return { ...values, lab_work_item_id: labWorkItemId };
  };

  return useSaveRecord({ save, onClose, failures });
};
