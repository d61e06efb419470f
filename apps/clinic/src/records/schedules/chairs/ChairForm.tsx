/*
 * Gives the shared name-and-color form its Arabic wording for chairs; spread first, callers' props
 * cannot change it.
 */
import { NameAndColorForm, type NameAndColorFormProps } from '#/components/forms/fieldKit/NameAndColorForm';

export const ChairForm = (props: NameAndColorFormProps) => (
  <NameAndColorForm
    {...props}
    nameLabel="اسم الكرسي"
    namePlaceholder="مثال: كرسي الصالة الأولى"
    colorLabel="لون الكرسي"
    testID="chair"
  />
);
