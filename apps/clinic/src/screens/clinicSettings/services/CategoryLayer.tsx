import { useRef } from 'react';
import type { TextInput } from 'react-native';
import { useConfirmDestructiveAction } from '../../../components/alert/useConfirm';
import { FORM_ERROR } from '../../../components/forms/fieldKit/EnhancedForm';
import { FormLayer } from '../../../components/forms/fieldKit/FormLayer';
import { showToast } from '../../../components/toast';
import { useSystem } from '../../../library/data/liveQueries';
import { explainFailure } from '../../../library/explainFailure';
import { createLogger } from '../../../library/logging/createLogger';
import { deleteCategory } from '../../../records/services/categories/deleteCategory';
import { submitUpdateCategory } from '../../../records/services/categories/submitUpdateCategory';
import { sayCount } from '../../../utils/sayCount';
import { EditCategoryForm } from './EditCategoryForm';

const logger = createLogger('Services');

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

/** Renames a category of services, or deletes it. */
export function CategoryLayer({ categoryId, name, serviceCount, formatCount, isOpen, onClose }: Props) {
  const { db } = useSystem();
  const confirm = useConfirmDestructiveAction();
  const nameField = useRef<TextInput>(null);

  const remove = async () => {
    try {
      await deleteCategory(db, categoryId);
      onClose();
    } catch (error) {
      logger.error('Failed to delete a category', error);
      showToast({ id: 'category-not-deleted', text: explainFailure(error, 'تعذّر حذف الفئة'), tone: 'error' });
    }
  };
  return (
    <FormLayer
      title="تعديل الفئة"
      isOpen={isOpen}
      onClose={onClose}
      isBottomAnchorAllowed={false}
      useScrollView={false}
      initialFocusRef={nameField}
      testID="edit-category-form"
      wrapperProps={{
        initialValues: { name },
        initialValuesEqual: () => true,
        onSubmit: async (values) => {
          try {
            await submitUpdateCategory(db, { categoryId, name: values.name });
          } catch (error) {
            logger.error('Failed to rename a category', error);
            return { [FORM_ERROR]: explainFailure(error, 'تعذّر حفظ الفئة') };
          }
          onClose();
          return undefined;
        },
      }}
    >
      <EditCategoryForm
        initialFocusRef={nameField}
        onClose={onClose}
        onDelete={() =>
          confirm({
            title: `حذف الفئة «${name}»`,
            message: `${sayCount(serviceCount, REMAINING, formatCount)} لا تُحذف الخدمات نفسها.`,
            onDestructiveActionPress: () => void remove(),
          })
        }
      />
    </FormLayer>
  );
}
