/*
 * Builds the submit handler that stores a treatment, either as a new one or as an edit. `save`
 * first checks the refusal and the user's rights, settles price and shares if the user may not
 * edit them, and then calls `edit` or `add`, depending on whether `opened` has an id. Both write
 * through `submitTreatment` and track events only after it has resolved, so a failed save is not
 * counted. The saved values go on to `useSaveRecord` together with the callbacks and the failure
 * messages.
 */
import { TREATMENT_FINANCIAL_COLUMNS } from '@quorvelane/domain/permissions';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { useSystem } from '#/library/data/liveQueries';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildServicePriceQuery } from '#/records/services/createBuildServicePriceQuery';
import { UserFacingError } from '#/utils/UserFacingError';
import { submitTreatment } from '../submitTreatment';
import { useToothPricingSuggestion } from '../useToothPricingSuggestion';
import { createBuildLastSharesQuery } from './createBuildLastSharesQuery';
import {
  createBuildTransactionCountAndCurrencyQuery,
  currenciesAfter,
} from './createBuildTransactionCountAndCurrencyQuery';
import { listedPrice } from './servicePrice';
import { type TreatmentRecord, treatmentChanges } from './treatmentRecord';
import type { TreatmentFormRights } from './useTreatmentFormRights';

export const FOREIGN_DOCTOR_ERROR = 'ليس لديك صلاحية لحفظ معالجة لهذا الطبيب';
export const PAID_CURRENCY_ERROR =
  'سُجّلت دفعة لهذه المعالجة في هذه الأثناء، فلا يمكن تغيير عملتها. يجب أن تعود كما كانت.';

/**
 * `notStored` tells the user that the input is still in the form, `incomplete` that the treatment
 * is stored and only what follows failed.
 */
const failures = {
  notStored: 'حدث خطأ أثناء حفظ المعالجة. بقي ما أدخلته كما هو',
  incomplete: 'حُفظت المعالجة، لكن تعذّر إكمال ما بعدها',
};

export type SavedTreatment = TreatmentRecord & { treatmentId: string };
export type OnSaveTreatment = (treatment: SavedTreatment) => unknown;

type Options = {
  patientId: string;
  rights: TreatmentFormRights;
  /**
   * While this is set, every save is rejected with it as the message, before anything is read or
   * written.
   */
  refusal?: string;
  onSave?: OnSaveTreatment;
  onClose: () => void;
};

/** The submit handler of the treatment form. */
export const useSaveTreatment = ({ patientId, rights, refusal, onSave, onClose }: Options) => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const { trackEvent } = useTracking();
  const defaultCurrency = useDefaultCurrency();
  const { offerForTreatment } = useToothPricingSuggestion();

  /** The clinic's price, for users who may not enter one: without a price, the treatment would never be charged. */
  const findListedPrice = async ({ treatment_type_id: serviceId, involved_teeth }: TreatmentRecord) => {
    const service = await createBuildServicePriceQuery(organizationId, serviceId ?? '')(db).executeTakeFirst();
    // If no service is found, this is undefined, and `Object.assign` in `save` then adds nothing.
    return service && listedPrice(service, involved_teeth?.length ?? 0);
  };

  const add = async (values: TreatmentRecord) => {
    const { treatment_type_id: serviceId, amount, currency, involved_teeth, label_ids } = values;
    const toothCount = involved_teeth?.length ?? 0;
    // The changes are taken against an empty record, not the form's initial values, so that
    // prefilled ones such as the start and the doctor are stored too. The pricing offer is awaited
    // as an argument, hence before the treatment is written.
    const { treatmentId } = await submitTreatment(db, {
      values: { ...treatmentChanges({}, values), label_ids, involved_teeth },
      patientId,
      initialLabelIds: [],
      initialToothIds: [],
      adoptToothPricing: await offerForTreatment(serviceId, { amount, currency, toothCount }),
    });
    trackEvent('treatment:created', {
      treatmentId,
      patientId,
      treatmentTypeId: serviceId ?? '',
      amount: amount || 0,
      currency: currency || defaultCurrency,
    });
    if (toothCount > 0) trackEvent('treatment:selected_teeth', { treatmentId, teethCount: toothCount });
    return treatmentId;
  };

  const edit = async (
    treatmentId: string,
    values: TreatmentRecord,
    opened: TreatmentRecord,
    keepFinancials: boolean,
  ) => {
    const changes = treatmentChanges(opened, values);
    // Amount and currency are compared as a pair, so a currency among the changes need not be a
    // new one.
    if (changes.currency && changes.currency !== opened.currency) {
      // Payments are read again at this point because one may have been recorded while the form
      // was open. If they allow only USD, a change from USD to EUR throws before anything is
      // written.
      const payments = await createBuildTransactionCountAndCurrencyQuery(treatmentId)(db).execute();
      const possible = currenciesAfter(payments, opened.currency);
      if (possible && !possible.includes(changes.currency)) throw new UserFacingError(PAID_CURRENCY_ERROR);
    }
    const initialLabelIds = opened.label_ids ?? [];
    const labelIds = values.label_ids ?? [];
    await submitTreatment(db, {
      values: { ...changes, id: treatmentId, label_ids: labelIds, involved_teeth: values.involved_teeth },
      patientId,
      initialLabelIds,
      initialToothIds: opened.involved_teeth ?? [],
      keepFinancials,
    });
    trackEvent('treatment:updated', { treatmentId });
    // With labels a and b before and b and c now, this reports a as removed, the next loop reports
    // c as assigned, and b causes no event.
    for (const labelId of initialLabelIds) {
      if (!labelIds.includes(labelId)) trackEvent('treatment:label_removed', { treatmentId, labelId });
    }
    for (const labelId of labelIds) {
      if (!initialLabelIds.includes(labelId)) trackEvent('treatment:label_assigned', { treatmentId, labelId });
    }
    const doctorId = values.assigned_organization_member_id;
    const profitShare = changes.assigned_organization_member_profit_share;
    if (changes.assigned_organization_member_id) trackEvent('treatment:assigned_doctor', { treatmentId, doctorId });
    // The type check lets a share of 0 through, but not null or an unchanged share. Removing the
    // doctor tracks neither event.
    if (doctorId && typeof profitShare === 'number') {
      trackEvent('treatment:set_profit_share', { treatmentId, doctorId, profitShare });
    }
  };

  const save = async (entered: TreatmentRecord, opened: TreatmentRecord): Promise<SavedTreatment> => {
    if (refusal !== undefined) throw new UserFacingError(refusal);
    const doctorId = entered.assigned_organization_member_id;
    if (!rights.toSaveFor(doctorId).ok) throw new UserFacingError(FOREIGN_DOCTOR_ERROR);
    // A copy, because the financial columns are replaced below and the form's own values must stay
    // as entered.
    const values = { ...entered };
    const keepFinancials = rights.financialsFor(doctorId) !== 'editable';
    // For a new treatment there is nothing stored to keep: whatever the form holds is dropped
    // first, then the listed price and the shares of the doctor's last treatment take its place.
    // For a stored one, `submitTreatment` is told to keep the financials instead.
    if (keepFinancials && !opened.id) {
      for (const name of TREATMENT_FINANCIAL_COLUMNS) delete values[name];
      Object.assign(values, await findListedPrice(values));
      if (doctorId) Object.assign(values, await createBuildLastSharesQuery(doctorId)(db).executeTakeFirst());
    }
    if (opened.id) await edit(opened.id, values, opened, keepFinancials);
    const treatmentId = opened.id || (await add(values));
    return { ...values, id: treatmentId, treatmentId };
  };
  return useSaveRecord({ save, onSave, onClose, failures });
};
