/*
 * Sets up the shared form body for the clinic's own services, with their field names, units and
 * category picker. The modal that asks for a new category is rendered beside the body, as
 * fillOutCategoryForm requires.
 */
import { newItemText } from '#/components/pickers/comboboxItem';
import { useCan } from '#/library/permissions/useCan';
import { SERVICE_PRICING_UNIT_OPTIONS } from '../unitPricing';
import { FillOutCategoryFormModal, fillOutCategoryForm } from './fillOutCategoryForm';
import { ServiceFormBody, type ServiceFormProps } from './ServiceFormBody';
import type { ServiceFormValues } from './submitAddOrEditService';
import { usePendingCategory } from './usePendingCategory';

/** The fields of one of the clinic's services. */
export function AddOrEditServiceForm(props: ServiceFormProps) {
  // The right to add or edit services, depending on the mode, also decides whether a category can
  // be created.
  const category = usePendingCategory({
    table: 'treatment_type_categories',
    canCreate: useCan({ on: 'treatment_types', action: props.isEditMode ? 'edit' : 'add' }).ok,
    askName: () => fillOutCategoryForm({}),
    newItemText: newItemText('إضافة فئة جديدة'),
  });
  return (
    <>
      <ServiceFormBody<ServiceFormValues>
        {...props}
        nameLabel="اسم الخدمة"
        amountName="amount"
        currencyName="currency"
        unitName="unit"
        unitOptions={SERVICE_PRICING_UNIT_OPTIONS}
        category={category}
        testID="service"
      />
      <FillOutCategoryFormModal />
    </>
  );
}
