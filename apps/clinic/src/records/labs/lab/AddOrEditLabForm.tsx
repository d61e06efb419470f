/*
 * The component lays out the fields of a lab and keeps the footer outside the scroll view, so that
 * it stays in place while the fields scroll. It holds no values and no submit handler: the fields
 * are bound by name to the form around it, which must supply both. The name must be filled in,
 * while an email is checked only if it is more than spaces.
 */
import type { RefObject } from 'react';
import type { TextInput } from 'react-native';
import { AddFooter } from '#/components/forms/fieldKit/AddFooter';
import { PhoneNumberArrayField } from '#/components/forms/fieldKit/phoneFields';
import { TextAreaField, TextField } from '#/components/forms/fieldKit/textFields';
import { required, validateEmail } from '#/components/forms/validators';
import { ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import type { LabValues } from './submitAddOrEditLab';

/**
 * `initialFocusRef` is attached to the name field, so a layer that gets the same ref can focus it.
 * `isEditMode` affects the footer alone.
 */
type Props = {
  initialFocusRef?: RefObject<TextInput | null>;
  isEditMode?: boolean;
};

/** The fields and footer of a lab's form. It scrolls by itself: the layer needs `useScrollView={false}`. */
export const AddOrEditLabForm = ({ initialFocusRef, isEditMode }: Props) => (
  <>
    <ResponsiveLayerScrollView contentContainerClassName="p-4 pt-1">
      <TextField<LabValues>
        ref={initialFocusRef}
        name="name"
        label="اسم المخبر"
        placeholder="مثل: مخبر النور"
        validate={required}
        testID="lab-name"
      />
      <PhoneNumberArrayField<LabValues> name="phone_numbers" multiple optional testID="lab-phone" />
      <TextField<LabValues>
        name="email"
        label="البريد الإلكتروني"
        isOptional
        inputMode="email"
        autoCapitalize="none"
        isLeftToRight
        validate={(text: string) => (text?.trim() ? validateEmail(text) : undefined)}
        testID="lab-email"
      />
      <TextField<LabValues> name="address" label="العنوان" isOptional testID="lab-address" />
      <TextAreaField<LabValues> name="notes" label="ملاحظات" isOptional testID="lab-notes" />
    </ResponsiveLayerScrollView>
    <AddFooter isEditMode={isEditMode} testID="save-lab" />
  </>
);
