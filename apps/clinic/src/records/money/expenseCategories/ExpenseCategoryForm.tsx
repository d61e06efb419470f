/*
 * Labels the shared name-and-colour form for expense categories; these texts take precedence over
 * the caller's props.
 */
import { NameAndColorForm, type NameAndColorFormProps } from '#/components/forms/fieldKit/NameAndColorForm';

export const ExpenseCategoryForm = (props: NameAndColorFormProps) => (
  <NameAndColorForm
    {...props}
    nameLabel="اسم الفئة"
    namePlaceholder="اسم الفئة"
    colorLabel="لون الفئة"
    testID="expense-category"
  />
);
