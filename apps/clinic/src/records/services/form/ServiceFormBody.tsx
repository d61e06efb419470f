import type { ReactNode, RefObject } from 'react';
import type { TextInput } from 'react-native';
import { AddFooter } from '#/components/forms/fieldKit/AddFooter';
import { AmountCurrencyUnitField } from '#/components/forms/fieldKit/AmountCurrencyField';
import { ComboBoxField } from '#/components/forms/fieldKit/choiceFields';
import type { FieldName } from '#/components/forms/fieldKit/fieldName';
import { TextAreaField, TextField } from '#/components/forms/fieldKit/textFields';
import { required } from '#/components/forms/validators';
import { ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import { PRICING_UNIT_LABEL, type PricingUnitOption } from '../unitPricing';
import type { ServiceFormValues } from './submitAddOrEditService';
import type { usePendingCategory } from './usePendingCategory';

/** The props that every form of a service gets from its layer. */
export type ServiceFormProps = {
  initialFocusRef?: RefObject<TextInput | null>;
  isEditMode?: boolean;
};

/** The values that services of the clinic and of labs share. */
type SharedValues = Pick<ServiceFormValues, 'name' | 'description' | 'category_id'>;

type Props<Values> = ServiceFormProps & {
  nameLabel: string;
  /** The names of the price's fields in the form. */
  amountName: FieldName<Values>;
  currencyName: FieldName<Values>;
  unitName: FieldName<Values>;
  defaultCurrency?: string;
  unitOptions: readonly PricingUnitOption[];
  category: ReturnType<typeof usePendingCategory>;
  testID: string;
  /** Fields that come first. */
  children?: ReactNode;
};

/**
 * The fields and footer of a service's form, for services of the clinic and of labs. It scrolls by itself: the layer
 * needs `useScrollView={false}`.
 */
export const ServiceFormBody = <Values,>({
  initialFocusRef,
  isEditMode = false,
  nameLabel,
  unitOptions,
  category,
  testID,
  children,
  ...price
}: Props<Values>) => (
  <>
    <ResponsiveLayerScrollView contentContainerClassName="p-4 pt-1">
      {children}
      <TextField<SharedValues>
        ref={initialFocusRef}
        name="name"
        label={nameLabel}
        placeholder="مثل: تاج زيركون"
        validate={required}
        testID={`${testID}-name`}
      />
      <AmountCurrencyUnitField<Values>
        {...price}
        label="السعر"
        isOptional
        unitLabel={PRICING_UNIT_LABEL}
        unitOptions={unitOptions}
        testID={`${testID}-price`}
      />
      <ComboBoxField<SharedValues>
        {...category.comboboxProps}
        newItem={category.newItem}
        name="category_id"
        label="الفئة"
        searchPlaceholder="البحث عن فئة..."
        isOptional
        testID={`${testID}-category`}
      />
      <TextAreaField<SharedValues> name="description" label="الوصف" isOptional testID={`${testID}-description`} />
    </ResponsiveLayerScrollView>
    <AddFooter isEditMode={isEditMode} testID={`save-${testID}`} />
  </>
);
