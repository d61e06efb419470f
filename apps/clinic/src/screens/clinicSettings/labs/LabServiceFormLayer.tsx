/*
 * Edits or adds a service of one lab inside a form layer. The stored row is narrowed to the fields
 * of the form, and on submit the unit is adjusted to the price, the differences are worked out and
 * the result is written. Success reports the id and closes the layer, while failure leaves it open
 * with a message.
 */
import { useMemo, useRef } from 'react';
import type { TextInput } from 'react-native';
import { changesSince } from '#/components/forms/changesSince';
import { FORM_ERROR, type FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useSystem } from '#/library/data/liveQueries';
import type { Complete } from '#/library/data/storedColumns';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { useOrganization } from '#/library/user/organizationContext';
import { AddOrEditLabServiceForm } from '#/records/labs/services/AddOrEditLabServiceForm';
import type { LabServiceRow } from '#/records/labs/services/createBuildLabServicesQuery';
import { type LabServiceValues, submitAddOrEditLabService } from '#/records/labs/services/submitAddOrEditLabService';
import { pricingUnitForPrice } from '#/records/services/unitPricing';

const logger = createLogger('LabDetail');

type Props = {
  labId: string;
  /** Null to add a service. */
  editing: LabServiceRow | null;
  isOpen: boolean;
  onClose: () => void;
  onSaved: (labServiceId: string) => void;
};

/** The form that adds or edits a service of a lab. */
export function LabServiceFormLayer({ labId, editing, isOpen, onClose, onSaved }: Props) {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const nameField = useRef<TextInput>(null);
  // A new service starts with the unit `tooth`. For an existing one only the six editable columns
  // are copied, so the id and archive state never enter the form, and `satisfies Complete` makes
  // the compiler object if a field is forgotten.
  const initialValues = useMemo((): LabServiceValues => {
    if (!editing) return { unit: 'tooth' };
    const { name, description, default_amount, default_currency, unit, category_id } = editing;
    return {
      name,
      description,
      default_amount,
      default_currency,
      unit,
      category_id,
    } satisfies Complete<LabServiceValues>;
  }, [editing]);

  // `new_category` is taken out because it is not a value of the service itself; it travels
  // separately as `newCategory`.
  const save = async ({ new_category, ...typed }: FormValues) => {
    const { unit, default_amount, default_currency }: LabServiceValues = typed;
    // The unit depends on the price that was typed, so it is recalculated before the comparison
    // and not taken straight from the form.
    const values = { ...typed, unit: pricingUnitForPrice(unit, default_amount, default_currency) };
    try {
      // Amount, currency and unit are passed as one group, since an amount means little without
      // the other two. Adding compares with an empty object, so the default unit is not dropped as
      // unchanged.
      const saved = await submitAddOrEditLabService(db, {
        values: changesSince<LabServiceValues>(editing ? initialValues : {}, values, [
          ['default_amount', 'default_currency', 'unit'],
        ]),
        labServiceId: editing?.lab_service_id,
        labId,
        organizationId,
        newCategory: new_category,
      });
      // The id is reported only if the write returned a key; the layer closes in either case.
      if (saved?.key) onSaved(saved.key);
    } catch (error) {
      logger.error('Failed to add or edit lab service', error);
      // Returning here skips `onClose`, so the user can correct the form and submit again.
      return { [FORM_ERROR]: explainFailure(error, 'تعذّر حفظ الخدمة المخبرية') };
    }
    onClose();
    return undefined;
  };
  return (
    <FormLayer
      title={editing ? 'تعديل الخدمة المخبرية' : 'إضافة خدمة مخبرية'}
      isOpen={isOpen}
      onClose={onClose}
      isBottomAnchorAllowed={false}
      useScrollView={false}
      initialFocusRef={nameField}
      testID="lab-service-form"
      wrapperProps={{ initialValues, initialValuesEqual: () => true, onSubmit: save }}
    >
      <AddOrEditLabServiceForm initialFocusRef={nameField} isEditMode={editing !== null} />
    </FormLayer>
  );
}
