/*
 * Shows the form for a new expense category on request and hands the outcome to whoever asked.
 * `promiseRender` turns the component into a function to call and a modal to render. On submit,
 * `answerWith` runs the insert of `submitExpenseCategory`, whose result is the answer; closing the
 * layer goes through `close` instead.
 */
import { useRef } from 'react';
import type { TextInput } from 'react-native';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useFormAnswer } from '#/components/forms/fieldKit/useFormAnswer';
import { promiseRender } from '#/components/layers/promiseRender';
import { useSystem } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { ExpenseCategoryForm } from './ExpenseCategoryForm';
import { type ExpenseCategoryValues, submitExpenseCategory } from './submitExpenseCategory';

type Category = ExpenseCategoryValues & { id: string };
type Props = {
  initialValues?: Partial<ExpenseCategoryValues>;
  resolve: (category: Category | null) => void;
  reject?: (error: unknown) => void;
};

function NewExpenseCategory({ initialValues, resolve, reject }: Props) {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  // Shared by the layer, which is told to focus it first, and the form, which receives it for its
  // input.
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
        initialValues: { label: initialValues?.name ?? '', hex_color: initialValues?.hex_color },
        keepDirtyOnReinitialize: true,
        // The form calls the name `label`, so it is renamed here for the database, and the other
        // way round in `initialValues`.
        onSubmit: ({ label: name, hex_color }) =>
          answerWith(() => submitExpenseCategory(db, { name, hex_color, organizationId })),
      }}
    >
      <ExpenseCategoryForm initialFocusRef={nameField} />
    </FormLayer>
  );
}

/**
 * Has the user add a category of expenses; resolves to it, or to null. The caller must render the modal beside itself.
 */
export const [fillOutExpenseCategoryForm, FillOutExpenseCategoryFormModal] = promiseRender(NewExpenseCategory);
