/*
 * Compares an entered price with the stored price times the number of teeth and, on a match, asks
 * the user whether to price per tooth from then on. Both offers check the permission, read the
 * price row and hand it to the shared `ask`, which looks for an earlier answer, detects the match,
 * asks, stores the answer and tracks it. The hook itself does not change the price's unit: callers
 * learn the answer from the result.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import { useMemo } from 'react';
import { useConfirmAsync } from '#/components/alert/useConfirm';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { useCan } from '#/library/permissions/useCan';
import { KVStorage } from '#/library/storage/KVStorage';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { useUser } from '#/library/user/userContext';
import { getClosestCurrencyRate } from '../money/rates/currencyRates';
import { createBuildLabServicePriceQuery } from '../services/createBuildLabServicePriceQuery';
import { createBuildServicePriceQuery } from '../services/createBuildServicePriceQuery';
import { detectToothPricing, parsePricingUnit } from '../services/unitPricing';

const logger = createLogger('useToothPricingSuggestion');

const EDIT_SERVICES: Ability = { on: 'treatment_types', action: 'edit' };
const EDIT_LABS: Ability = { on: 'labs', action: 'edit' };

type Kind = 'service' | 'lab_service';
/**
 * `idName` is the property under which the tracking event carries the row's id, so the two kinds
 * report it under different names.
 */
const WORDS: Readonly<Record<Kind, { noun: string; settings: string; idName: string }>> = {
  service: { noun: 'الخدمة', settings: 'إعدادات الخدمات', idName: 'serviceId' },
  lab_service: { noun: 'الخدمة المخبرية', settings: 'إعدادات المخابر', idName: 'labServiceId' },
};

/**
 * `isExact` changes just the wording: an entry of 300 for 3 × 100 is called equal to the price,
 * 310 close to it.
 */
const questionOf = (kind: Kind, isExact: boolean) => {
  const { noun, settings } = WORDS[kind];
  const closeness = isExact ? 'مساويًا لسعر' : 'قريبًا من سعر';
  return {
    title: `تسعير ${noun} بعدد الأسنان؟`,
    message: [
      `يبدو أنك أدخلت مبلغًا ${closeness} ${noun} مضروبًا بعدد الأسنان،`,
      `هل تريد تسعير ${noun} بعدد الأسنان وتذكّر هذا الخيار؟`,
      `سيكون بإمكانك تعديل المبلغ يدويًا كالعادة، ويمكنك تغيير هذا الإعداد في ${settings}.`,
    ].join(' '),
    confirmLabel: 'نعم',
    cancelLabel: 'لا',
    isPlain: true,
  };
};

/** The price that the user entered for a treatment or for lab work. */
export type EnteredPrice = {
  /**
   * May be raw form text. `Number` turns empty text and null into 0 and undefined into NaN.
   */
  amount: number | string | null | undefined;
  currency: string | null | undefined;
  toothCount: number;
};
/**
 * The columns that `ask` needs from either query, so that one function serves services and lab
 * services.
 */
type PriceRow = { id: string; amount: number | null; currency: string | null; unit: string | null };

/**
 * Detects an entered price that is the service's price times the number of teeth, and asks, once per service, whether
 * to always price it per tooth. Errors are only logged, so that saving continues.
 */
export const useToothPricingSuggestion = () => {
  const { db } = useSystem();
  const { userId } = useUser();
  const { organizationId } = useOrganization();
  const { trackEvent } = useTracking();
  const confirm = useConfirmAsync();
  const mayEditServices = useCan(EDIT_SERVICES).ok;
  const mayEditLabs = useCan(EDIT_LABS).ok;

  // Keeps the same functions between renders until a dependency changes, so callers can list them
  // as dependencies.
  return useMemo(() => {
    // The user id is part of the storage name, so people who share a device are asked separately.
    const answers = new KVStorage(`${userId}.tooth_pricing_suggestion`);

    const ask = async (kind: Kind, row: PriceRow, { amount, currency, toothCount }: EnteredPrice) => {
      // Built from the kind and the price row's id. For a service that row belongs to one
      // organization, so an answer in one clinic does not count in another.
      const key = `asked.${kind}.${row.id}`;
      // Any stored answer ends it here, 'declined' as well as 'accepted'. This comes before the
      // rate lookup, which needs both currencies.
      if (!currency || !row.currency || (await answers.getItem(key)) !== null) return false;
      // The rate leads from the stored price's currency to the entered one.
      const pair = { fromCurrency: row.currency, toCurrency: currency };
      const isSameCurrency = row.currency === currency;
      // With 3 teeth and a price of 100 USD, 300 USD is an exact match. In the same currency no
      // rate is looked up; otherwise the rate closest to the present moment is used.
      const detected = detectToothPricing({
        enteredAmount: Number(amount),
        enteredCurrency: currency,
        unitAmount: row.amount,
        unitCurrency: row.currency,
        currentUnit: parsePricingUnit(row.unit),
        toothCount,
        rate: isSameCurrency ? null : await getClosestCurrencyRate(db, { organizationId, paidAt: new Date(), ...pair }),
      });
      // Nothing is stored when there is no match, so a later entry for the same service can still
      // raise the question.
      if (!detected) return false;
      const accepted = await confirm(questionOf(kind, detected.isExact));
      // Waits for the user first, and a dismissed question is stored as 'declined' too. If storing
      // fails, the caller's `catch` turns the whole offer into a refusal, even after a yes.
      await answers.setItem(key, accepted ? 'accepted' : 'declined');
      trackEvent(`${kind}:tooth_pricing_suggestion_answered`, {
        [WORDS[kind].idName]: row.id,
        accepted,
        toothCount: detected.toothCount,
        sameCurrency: isSameCurrency,
      });
      return accepted;
    };

    return {
      /** Resolves to the service's price row if the user agreed to price it per tooth, else to null. */
      offerForTreatment: async (
        serviceId: string | null | undefined,
        entered: EnteredPrice,
      ): Promise<{ customizationId: string } | null> => {
        // Users who may not edit service prices are never asked, and no query runs for them.
        if (!mayEditServices || !serviceId) return null;
        try {
          const row = await createBuildServicePriceQuery(organizationId, serviceId)(db).executeTakeFirst();
          // `ask` has to be awaited inside the `try`, or its errors would escape the `catch` and
          // reach the caller. A service without a price row gives null.
          return row && (await ask('service', row, entered)) ? { customizationId: row.id } : null;
        } catch (error) {
          logger.error('Failed to offer per-tooth pricing for a service', error);
          return null;
        }
      },
      /** Resolves to whether the user agreed to price the lab's service per tooth. */
      offerForLabWork: async (labServiceId: string | null | undefined, entered: EnteredPrice): Promise<boolean> => {
        if (!mayEditLabs || !labServiceId) return false;
        try {
          const row = await createBuildLabServicePriceQuery(labServiceId)(db).executeTakeFirst();
          // The comparison with undefined keeps the result a boolean when the lab service has no
          // row.
          return row !== undefined && (await ask('lab_service', row, entered));
        } catch (error) {
          logger.error('Failed to offer per-tooth pricing for a lab service', error);
          return false;
        }
      },
    };
  }, [db, userId, organizationId, trackEvent, confirm, mayEditServices, mayEditLabs]);
};
