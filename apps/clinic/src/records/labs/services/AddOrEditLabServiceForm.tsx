/*
 * Fills the shared service form with the labels, column names and pricing units of lab services.
 * The form state belongs to the caller: `props`, `children` included, pass straight through to
 * `ServiceFormBody`. A category that doesn't exist yet is handled by the `category` object, which
 * asks for its name in the modal rendered beside the fields.
 */
import type { ReactNode } from 'react';
import { newItemText } from '#/components/pickers/comboboxItem';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { useCan } from '#/library/permissions/useCan';
import { ServiceFormBody, type ServiceFormProps } from '#/records/services/form/ServiceFormBody';
import { usePendingCategory } from '#/records/services/form/usePendingCategory';
import { LAB_SERVICE_PRICING_UNIT_OPTIONS } from '#/records/services/unitPricing';
import { FillOutLabServiceCategoryFormModal, fillOutLabServiceCategoryForm } from './fillOutLabServiceCategoryForm';
import type { LabServiceValues } from './submitAddOrEditLabService';

/** The fields of a lab's service. `children` come first, such as a field that picks the lab. */
export function AddOrEditLabServiceForm(props: ServiceFormProps & { children?: ReactNode }) {
  // Creating a category needs the right to edit labs when a service is edited, and the right to
  // add labs when one is added.
  const category = usePendingCategory({
    table: 'lab_service_categories',
    canCreate: useCan({ on: 'labs', action: props.isEditMode ? 'edit' : 'add' }).ok,
    askName: () => fillOutLabServiceCategoryForm({}),
    newItemText: newItemText('إضافة فئة جديدة'),
  });
  // The modal has to be rendered here, as `fillOutLabServiceCategoryForm` shows its form through
  // it.
  return (
    <>
      <ServiceFormBody<LabServiceValues>
        {...props}
        nameLabel="اسم الخدمة المخبرية"
        amountName="default_amount"
        currencyName="default_currency"
        unitName="unit"
        defaultCurrency={useDefaultCurrency()}
        unitOptions={LAB_SERVICE_PRICING_UNIT_OPTIONS}
        category={category}
        testID="lab-service"
      />
      <FillOutLabServiceCategoryFormModal />
    </>
  );
}
