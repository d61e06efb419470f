/*
 * Turns the row being edited, or blanks and the default currency for a new service, into initial
 * values and hands them to a form layer together with `save`. On submit, the entered values go to
 * `submitAddOrEditService` along with the initial ones. Success sends a tracking event, then calls
 * `onSaved` and finally `onClose`; a failure returns an error to the form and leaves the layer
 * open.
 */
import { useMemo, useRef } from 'react';
import type { TextInput } from 'react-native';
import { FORM_ERROR, type FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useSystem } from '#/library/data/liveQueries';
import type { Complete } from '#/library/data/storedColumns';
import { explainFailure } from '#/library/explainFailure';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { AddOrEditServiceForm } from '#/records/services/form/AddOrEditServiceForm';
import { type ServiceValues, submitAddOrEditService } from '#/records/services/form/submitAddOrEditService';
import type { ServiceRow } from '#/records/services/list/createBuildServicesQuery';
import { readAmount } from '#/utils/evaluateExpression';
import { TakenNameError } from '#/utils/TakenNameError';

const logger = createLogger('Services');

type Props = {
  /** Null to add a service. */
  editing: ServiceRow | null;
  isOpen: boolean;
  onClose: () => void;
  onSaved: (serviceId: string, isNew: boolean) => void;
};

/** The form that adds a service, or edits the clinic's name, price and category for one. */
export function ServiceFormLayer({ editing, isOpen, onClose, onSaved }: Props) {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const { trackEvent } = useTracking();
  const defaultCurrency = useDefaultCurrency();
  const nameField = useRef<TextInput>(null);
  // With `editing` null, the name becomes an empty string, the currency the default one, and the
  // rest undefined. The `||` also replaces an empty stored currency. `treatment_type_id` isn't
  // among the values that `save` assembles, so it reaches the submission only through
  // `initialValues`.
  const initialValues = useMemo(
    (): Complete<ServiceValues> & { treatment_type_id?: string | null } => ({
      treatment_type_id: editing?.treatment_type_id,
      name: editing?.display_name ?? '',
      description: editing?.description,
      amount: editing?.amount,
      currency: editing?.currency || defaultCurrency,
      unit: editing?.unit,
      category_id: editing?.category_id,
    }),
    [editing, defaultCurrency],
  );

  const save = async ({ name, description, amount, currency, unit, category_id, new_category }: FormValues) => {
    // final-form leaves out emptied fields; null also clears them in the database.
    const values: Complete<ServiceValues> = {
      name,
      description: description ?? null,
      amount: amount ?? null,
      currency: currency || null,
      unit,
      category_id,
    };
    try {
      const { treatmentTypeId: serviceId } = await submitAddOrEditService(db, {
        values,
        initialValues,
        newCategory: new_category,
        organizationId,
      });
      if (editing) trackEvent('service:updated', { serviceId });
      else {
        // The event needs a number, so an amount that `readAmount` gives no value for is tracked
        // as 0, although an omitted amount is saved as null.
        const price = { amount: readAmount(amount) ?? 0, currency: currency || defaultCurrency };
        trackEvent('service:created', { serviceId, ...price });
      }
      onSaved(serviceId, editing === null);
    } catch (error) {
      // Keyed by the field, so that the message belongs to the name. Other errors are logged and
      // concern the form as a whole. Both returns skip `onClose`, which keeps the layer open with
      // what was typed.
      if (error instanceof TakenNameError) return { name: error.message };
      logger.error('Failed to add or edit service', error);
      return { [FORM_ERROR]: explainFailure(error, 'تعذّر حفظ الخدمة') };
    }
    onClose();
    return undefined;
  };
  // `initialValuesEqual` says true to everything, so that rebuilt initial values, for example
  // after a change of the default currency, don't replace what has been typed.
  return (
    <FormLayer
      title={editing ? 'تعديل الخدمة' : 'إضافة خدمة'}
      isOpen={isOpen}
      onClose={onClose}
      isBottomAnchorAllowed={false}
      useScrollView={false}
      initialFocusRef={nameField}
      testID="service-form"
      wrapperProps={{ initialValues, initialValuesEqual: () => true, onSubmit: save }}
    >
      <AddOrEditServiceForm initialFocusRef={nameField} isEditMode={editing !== null} />
    </FormLayer>
  );
}
