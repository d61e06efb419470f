/*
 * Asks for a category's name, in parts that can be used separately: the field, the field with its
 * footer, and a whole dialog. The dialog resolves to a PendingCategory or, when closed, to null,
 * and writes nothing to the database. promiseRender turns it into a function to await and the
 * modal that goes with it.
 */
import { type RefObject, useRef } from 'react';
import type { TextInput } from 'react-native';
import { AddFooter } from '#/components/forms/fieldKit/AddFooter';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { TextField } from '#/components/forms/fieldKit/textFields';
import { promiseRender } from '#/components/layers/promiseRender';
import { ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import { createId } from '#/utils/createId';
import type { PendingCategory } from './pendingCategory';

export const CATEGORY_NAME_REQUIRED = 'اسم الفئة مطلوب';
/**
 * Spaces alone count as empty, so the name that is trimmed on submit has at least one character
 * left.
 */
const requiredCategoryName = (value: string | null | undefined) => (value?.trim() ? undefined : CATEGORY_NAME_REQUIRED);

type FieldProps = { label: string; initialFocusRef: RefObject<TextInput | null> };
type ContentProps = FieldProps & { isEditMode?: boolean };

/** The field of a category's name, without the footer. */
export const CategoryNameField = ({ label, initialFocusRef }: FieldProps) => (
  <ResponsiveLayerScrollView contentContainerClassName="p-4 pt-1">
    <TextField<{ name: string }>
      ref={initialFocusRef}
      name="name"
      label={label}
      placeholder="اسم الفئة"
      validate={requiredCategoryName}
      returnKeyType="done"
      testID="category-name"
    />
  </ResponsiveLayerScrollView>
);

/** The field of a category's name, with the footer. */
export const CategoryFormContent = ({ label, initialFocusRef, isEditMode }: ContentProps) => (
  <>
    <CategoryNameField label={label} initialFocusRef={initialFocusRef} />
    <AddFooter isEditMode={isEditMode} testID="save-category" />
  </>
);

type Words = { title: string; label: string };
type Props = { initialValues?: { name?: string }; resolve: (category: PendingCategory | null) => void };

export function CategoryForm({ title, label, initialValues, resolve }: Words & Props) {
  const nameField = useRef<TextInput>(null);
  // Closing also answers, with null, so that the awaiting caller can go on.
  const close = () => resolve(null);
  // The layer's own scroll view is off because CategoryNameField brings one.
  return (
    <FormLayer
      title={title}
      isOpen
      onClose={close}
      isBottomAnchorAllowed={false}
      useScrollView={false}
      initialFocusRef={nameField}
      testID="category-form"
      wrapperProps={{
        initialValues: { name: '', ...initialValues },
        // The id is created before any row exists, so that a service's form can already hold it as
        // category_id. insertPendingCategory later compares the two and stores the category only
        // if they match.
        onSubmit: ({ name }) => resolve({ id: createId(), name: name.trim() }),
      }}
    >
      <CategoryFormContent label={label} initialFocusRef={nameField} />
    </FormLayer>
  );
}

/** Asks for the name of a new category without storing it. The caller must render the modal beside itself. */
export const [fillOutCategoryForm, FillOutCategoryFormModal] = promiseRender((props: Props) => (
  <CategoryForm title="إضافة فئة جديدة" label="اسم الفئة" {...props} />
));
