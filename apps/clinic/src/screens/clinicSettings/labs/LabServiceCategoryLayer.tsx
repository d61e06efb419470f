/*
 * Connects the general rename layer to the category of lab services: it supplies the write to the
 * database and the labelled name field, while title, opening and closing are left to that layer.
 */
import { useSystem } from '#/library/data/liveQueries';
import { submitUpdateLabServiceCategory } from '#/records/labs/services/submitUpdateLabServiceCategory';
import { CategoryFormContent } from '#/records/services/form/fillOutCategoryForm';
import { RenameCategoryLayer } from '../catalogue/RenameCategoryLayer';

/**
 * `name` is the current name, and goes on to the rename layer together with `isOpen` and
 * `onClose`.
 */
type Props = { categoryId: string; name: string; isOpen: boolean; onClose: () => void };

/** Renames a category of lab services, which all labs share. */
export function LabServiceCategoryLayer({ categoryId, ...layer }: Props) {
  const { db } = useSystem();
  return (
    <RenameCategoryLayer {...layer} rename={(name) => submitUpdateLabServiceCategory(db, { categoryId, name })}>
      {(nameField) => <CategoryFormContent label="اسم فئة الخدمات المخبرية" isEditMode initialFocusRef={nameField} />}
    </RenameCategoryLayer>
  );
}
