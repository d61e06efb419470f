/*
 * Shows a form for a new lab service in a layer and answers the caller's promise with the stored
 * service. `promiseRender` supplies `resolve` and `reject`, `useFormAnswer` ties them to
 * submitting and closing, and `save` does the storing in between. A lab or category newly entered
 * in the form travels along in the form values and is stored together with the service.
 */
import { useRef } from 'react';
import type { TextInput } from 'react-native';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useFormAnswer } from '#/components/forms/fieldKit/useFormAnswer';
import { isBlank } from '#/components/forms/validators';
import { promiseRender } from '#/components/layers/promiseRender';
import { useSystem } from '#/library/data/liveQueries';
import { useDefaultCurrency, useHomeCountry } from '#/library/locale/clinicCurrencies';
import { useOrganization } from '#/library/user/organizationContext';
import type { PendingCategory } from '#/records/services/form/pendingCategory';
import { pricingUnitForPrice } from '#/records/services/unitPricing';
import { LabPickerField, type LabPickerValues } from '../lab/LabPickerField';
import { AddOrEditLabServiceForm } from './AddOrEditLabServiceForm';
import type { LabServiceItem } from './labServiceItem';
import { type LabServiceValues, submitAddOrEditLabService } from './submitAddOrEditLabService';

/**
 * The service's own columns plus the picked lab and, if they were just entered, the new lab and
 * category, which have no rows yet.
 */
export type LabServiceFormValues = LabServiceValues & LabPickerValues & { new_category?: PendingCategory | null };

type Props = {
  /**
   * Values to start with, such as a name already typed elsewhere. They take precedence over the
   * form's defaults.
   */
  initialValues: LabServiceFormValues;
  resolve: (service: LabServiceItem | null) => void;
  reject?: (error: unknown) => void;
};

function LabServiceForm({ initialValues, resolve, reject }: Props) {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const defaultCountry = useHomeCountry();
  const defaultCurrency = useDefaultCurrency();
  // Given to both the layer and the fields, so that the layer can focus the name first although
  // the lab picker stands above it.
  const nameField = useRef<TextInput>(null);
  const { answerWith, close } = useFormAnswer({ resolve, reject });

  // Takes the lab and the two new entries out of the form values, so that `values` holds only what
  // describes the service itself.
  const save = async ({ lab_id, new_lab, new_category, ...values }: LabServiceFormValues) => {
    const service = await submitAddOrEditLabService(db, {
      values: { ...values, unit: pricingUnitForPrice(values.unit, values.default_amount, values.default_currency) },
      labId: lab_id,
      organizationId,
      newCategory: new_category,
      newLab: new_lab,
      defaultCountry,
    });
    // `LabServiceItem` may be undefined here, but `resolve` accepts only a service or null.
    return service ?? null;
  };

  // In `initialValues` the caller's values are spread last and so override the defaults. The
  // default currency is filled in only if an amount was given: an amount of 20 without a currency
  // starts in the clinic's default one, while an empty price starts without any.
  return (
    <FormLayer
      title="إضافة خدمة مخبرية"
      isOpen
      onClose={close}
      isBottomAnchorAllowed={false}
      useScrollView={false}
      initialFocusRef={nameField}
      testID="lab-service-form"
      wrapperProps={{
        initialValues: {
          ...(!isBlank(initialValues.default_amount) && { default_currency: defaultCurrency }),
          unit: 'tooth',
          ...initialValues,
        },
        keepDirtyOnReinitialize: true,
        onSubmit: (values) => answerWith(() => save(values)),
      }}
    >
      <AddOrEditLabServiceForm initialFocusRef={nameField}>
        <LabPickerField />
      </AddOrEditLabServiceForm>
    </FormLayer>
  );
}

/**
 * Has the user add a lab's service; resolves to it, or to null. The caller must render the modal beside itself.
 *
 *     const service = await fillOutLabServiceForm({ initialValues: { name: 'تاج زيركون' } });
 */
export const [fillOutLabServiceForm, FillOutLabServiceFormModal] = promiseRender(LabServiceForm);
