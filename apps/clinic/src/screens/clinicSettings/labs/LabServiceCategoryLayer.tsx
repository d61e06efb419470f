import { type RefObject, useRef } from 'react';
import type { TextInput } from 'react-native';
import { FORM_ERROR } from '../../../components/forms/fieldKit/EnhancedForm';
import { FormLayer } from '../../../components/forms/fieldKit/FormLayer';
import { useSystem } from '../../../library/data/liveQueries';
import { explainFailure } from '../../../library/explainFailure';
import { createLogger } from '../../../library/logging/createLogger';
import { submitUpdateLabServiceCategory } from '../../../records/labs/services/submitUpdateLabServiceCategory';
import { CategoryFormContent } from '../../../records/services/form/fillOutCategoryForm';

const logger = createLogger('LabDetail');

const EditCategoryForm = (props: { initialFocusRef: RefObject<TextInput | null>; onClose: () => void }) => (
  <CategoryFormContent label="اسم فئة الخدمات المخبرية" isEditMode {...props} />
);

type Props = { categoryId: string; name: string; isOpen: boolean; onClose: () => void };

/** Renames a category of lab services, which all labs share. */
export function LabServiceCategoryLayer({ categoryId, name, isOpen, onClose }: Props) {
  const { db } = useSystem();
  const nameField = useRef<TextInput>(null);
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
            await submitUpdateLabServiceCategory(db, { categoryId, name: values.name });
          } catch (error) {
            logger.error('Failed to rename a category', error);
            return { [FORM_ERROR]: explainFailure(error, 'تعذّر حفظ الفئة') };
          }
          onClose();
          return undefined;
        },
      }}
    >
      <EditCategoryForm initialFocusRef={nameField} onClose={onClose} />
    </FormLayer>
  );
}
