import { useRef } from 'react';
import type { TextInput } from 'react-native';
import { AddFooter } from '../../../components/forms/fieldKit/AddFooter';
import { FormLayer } from '../../../components/forms/fieldKit/FormLayer';
import { TextField } from '../../../components/forms/fieldKit/textFields';
import { useFormAnswer } from '../../../components/forms/fieldKit/useFormAnswer';
import { ColorPickerField } from '../../../components/forms/fieldKit/valueFields';
import { required } from '../../../components/forms/validators';
import { promiseRender } from '../../../components/layers/promiseRender';
import { ResponsiveLayerScrollView } from '../../../components/layers/ResponsiveLayer';
import { useSystem } from '../../../library/data/liveQueries';
import { useOrganization } from '../../../library/user/organizationContext';
import { type ExpenseCategoryValues, submitExpenseCategory } from './submitExpenseCategory';

type Category = ExpenseCategoryValues & { id: string };
type Props = {
  initialValues?: Partial<ExpenseCategoryValues>;
  resolve: (category: Category | null) => void;
  reject?: (error: unknown) => void;
};

function ExpenseCategoryForm({ initialValues, resolve, reject }: Props) {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const nameField = useRef<TextInput>(null);
  const { answerWith, close } = useFormAnswer({ resolve, reject });
  return (
    <FormLayer
      title="إضافة فئة نفقات جديدة"
      isOpen
      onClose={close}
      isBottomAnchorAllowed={false}
      useScrollView={false}
      initialFocusRef={nameField}
      testID="expense-category-form"
      wrapperProps={{
        initialValues: { name: '', ...initialValues },
        keepDirtyOnReinitialize: true,
        onSubmit: (values) =>
          answerWith(() => submitExpenseCategory(db, { ...(values as ExpenseCategoryValues), organizationId })),
      }}
    >
      <ResponsiveLayerScrollView contentContainerClassName="p-4 pt-1">
        <TextField<ExpenseCategoryValues>
          ref={nameField}
          name="name"
          label="اسم الفئة"
          validate={required}
          returnKeyType="done"
          testID="expense-category-name"
        />
        <ColorPickerField<ExpenseCategoryValues> name="hex_color" label="لون الفئة" />
      </ResponsiveLayerScrollView>
      <AddFooter onClose={close} testID="save-expense-category" />
    </FormLayer>
  );
}

/** Adds a category of expenses from any form, and gives it back, or null. The host must stand where it is called. */
export const [fillOutExpenseCategoryForm, FillOutExpenseCategoryFormModal] = promiseRender(ExpenseCategoryForm);
