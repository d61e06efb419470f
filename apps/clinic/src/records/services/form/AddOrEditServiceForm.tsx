import type { RefObject } from 'react';
import type { TextInput } from 'react-native';
import { AddFooter } from '../../../components/forms/fieldKit/AddFooter';
import { AmountCurrencyUnitField } from '../../../components/forms/fieldKit/AmountCurrencyField';
import { ComboBoxField } from '../../../components/forms/fieldKit/choiceFields';
import { TextAreaField, TextField } from '../../../components/forms/fieldKit/textFields';
import { required } from '../../../components/forms/validators';
import { ResponsiveLayerScrollView } from '../../../components/layers/ResponsiveLayer';
import { newItemText } from '../../../components/pickers/comboboxItem';
import { useCan } from '../../../library/permissions/useCan';
import { PRICING_UNIT_LABEL, SERVICE_PRICING_UNIT_OPTIONS } from '../unitPricing';
import { FillOutCategoryFormModal, fillOutCategoryForm } from './fillOutCategoryForm';
import { usePendingCategory } from './usePendingCategory';

type Props = {
  initialFocusRef?: RefObject<TextInput | null>;
  /** Called by the cancel button. */
  onClose: () => void;
  isEditMode?: boolean;
};

/** The whole body of a layer that holds the form of a service; the layer must not scroll it. */
export function AddOrEditServiceForm({ initialFocusRef, onClose, isEditMode = false }: Props) {
  const category = usePendingCategory({
    table: 'treatment_type_categories',
    canCreate: useCan({ on: 'treatment_types', action: isEditMode ? 'edit' : 'add' }).ok,
    askName: () => fillOutCategoryForm({}),
    newItemText: newItemText('إضافة فئة جديدة'),
  });
  return (
    <>
      <ResponsiveLayerScrollView contentContainerClassName="p-4 pt-1">
        <TextField
          ref={initialFocusRef}
          name="name"
          label="اسم الخدمة"
          placeholder="مثل: تاج زيركون"
          validate={required}
          testID="service-name"
        />
        <AmountCurrencyUnitField
          label="السعر"
          amountName="amount"
          currencyName="currency"
          unitName="unit"
          unitLabel={PRICING_UNIT_LABEL}
          unitOptions={SERVICE_PRICING_UNIT_OPTIONS}
          testID="service-price"
        />
        <ComboBoxField
          {...category.comboboxProps}
          newItem={category.newItem}
          name="category_id"
          label="الفئة"
          placeholder="اختر الفئة"
          searchPlaceholder="ابحث عن فئة..."
          isOptional
          testID="service-category"
        />
        <TextAreaField name="description" label="الوصف" isOptional testID="service-description" />
      </ResponsiveLayerScrollView>
      <AddFooter onClose={onClose} isEditMode={isEditMode} testID="save-service" />
      <FillOutCategoryFormModal />
    </>
  );
}
