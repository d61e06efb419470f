/*
 * Shows a form for one name and hands the submitted value to `rename`. The caller renders the
 * field and receives the ref that `FormLayer` is to focus first. The layer closes only after the
 * write has succeeded; a failure is logged and returned as an error of the whole form.
 */
import { type ReactNode, type RefObject, useRef } from 'react';
import type { TextInput } from 'react-native';
import { FORM_ERROR } from '#/components/forms/fieldKit/EnhancedForm';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';

const logger = createLogger('Categories');

type Props = {
  name: string;
  /**
   * Has to reject when the write fails: whatever it resolves to is ignored, and the form closes.
   */
  rename: (name: string) => Promise<unknown>;
  isOpen: boolean;
  onClose: () => void;
  /** Renders the content of the form, with the field `name`. */
  children: (nameField: RefObject<TextInput | null>) => ReactNode;
};

/** The form that renames a category of the clinic's services or of lab services. */
export function RenameCategoryLayer({ name, rename, isOpen, onClose, children }: Props) {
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
        // Treats later initial values as unchanged, so a `name` that changes while the form is
        // open doesn't reset what is being typed.
        initialValuesEqual: () => true,
        onSubmit: async (values) => {
          try {
            await rename(values.name);
          } catch (error) {
            logger.error('Failed to rename a category', error);
            return { [FORM_ERROR]: explainFailure(error, 'تعذّر حفظ الفئة') };
          }
          onClose();
          return undefined;
        },
      }}
    >
      {children(nameField)}
    </FormLayer>
  );
}
