/*
 * Connects the layer for renaming a category to the database and adds the deletion to it.
 * RenameCategoryLayer takes the new name and passes its name field to the form inside, which uses
 * it for the initial focus. Deleting goes through a confirmation first, which says how many
 * services will be left without a category.
 */
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { showToast } from '#/components/toast';
import { useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { deleteCategory } from '#/records/services/categories/deleteCategory';
import { submitUpdateCategory } from '#/records/services/categories/submitUpdateCategory';
import { sayCount } from '#/utils/sayCount';
import { RenameCategoryLayer } from '../catalogue/RenameCategoryLayer';
import { EditCategoryForm } from './EditCategoryForm';

const logger = createLogger('Services');

/**
 * Wording by plural form. The forms for one and two express the number in the words themselves;
 * the others begin with the noun and rely on a number in front.
 */
const REMAINING = {
  one: 'تبقى خدمة واحدة بدون فئة.',
  two: 'تبقى خدمتان بدون فئة.',
  few: 'خدمات تبقى بدون فئة.',
  many: 'خدمة تبقى بدون فئة.',
  other: 'خدمة تبقى بدون فئة.',
};

type Props = {
  categoryId: string;
  name: string;
  serviceCount: number;
  formatCount: (count: number) => string;
  isOpen: boolean;
  onClose: () => void;
};

/** The form that renames or deletes a category of services. */
export function CategoryLayer({ categoryId, name, serviceCount, formatCount, isOpen, onClose }: Props) {
  const { db } = useSystem();
  const confirm = useConfirmDestructiveAction();

  const remove = async () => {
    try {
      await deleteCategory(db, categoryId);
      // Closes after the deletion has succeeded; on failure the layer stays open under the
      // message, and the user can try again.
      onClose();
    } catch (error) {
      logger.error('Failed to delete a category', error);
      showToast({ id: 'category-not-deleted', text: explainFailure(error, 'تعذّر حذف الفئة'), tone: 'error' });
    }
  };
  return (
    <RenameCategoryLayer
      name={name}
      rename={(renamed) => submitUpdateCategory(db, { categoryId, name: renamed })}
      isOpen={isOpen}
      onClose={onClose}
    >
      {(nameField) => (
        <EditCategoryForm
          initialFocusRef={nameField}
          onDelete={() =>
            confirm({
              title: `حذف الفئة «${name}»`,
              message: `${sayCount(serviceCount, REMAINING, formatCount)} لا تُحذف الخدمات نفسها.`,
              // The promise can be dropped, since remove reports its own failures.
              onDestructiveActionPress: () => void remove(),
            })
          }
        />
      )}
    </RenameCategoryLayer>
  );
}
