import type { RefObject } from 'react';
import type { TextInput } from 'react-native';
import { useSystem } from '#/library/data/liveQueries';
import { submitUpdateLabServiceCategory } from '#/records/labs/services/submitUpdateLabServiceCategory';
import { CategoryFormContent } from '#/records/services/form/fillOutCategoryForm';
import { RenameCategoryLayer } from '../catalogue/RenameCategoryLayer';

const EditCategoryForm = (props: { initialFocusRef: RefObject<TextInput | null>; onClose: () => void }) => (
  <CategoryFormContent label="اسم فئة الخدمات المخبرية" isEditMode {...props} />
);

type Props = { categoryId: string; name: string; isOpen: boolean; onClose: () => void };

/** Renames a category of lab services, which all labs share. */
export function LabServiceCategoryLayer({ categoryId, ...layer }: Props) {
  const { db } = useSystem();
  return (
    <RenameCategoryLayer {...layer} rename={(name) => submitUpdateLabServiceCategory(db, { categoryId, name })}>
      {(nameField) => <EditCategoryForm initialFocusRef={nameField} onClose={layer.onClose} />}
    </RenameCategoryLayer>
  );
}
