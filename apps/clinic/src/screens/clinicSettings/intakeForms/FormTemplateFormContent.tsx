/*
 * The body of the template form: a required name and the question editor share one scroll view,
 * while the save footer stands outside it and so doesn't scroll away. Both parts find their values
 * by field name, `name` and `items`, so this has to be rendered inside a form that holds
 * `TemplateFormValues`.
 */
import type { RefObject } from 'react';
import type { TextInput } from 'react-native';
import { AddFooter } from '#/components/forms/fieldKit/AddFooter';
import { TextField } from '#/components/forms/fieldKit/textFields';
import { SubmitOnEnter } from '#/components/forms/SubmitOnEnter';
import { required } from '#/components/forms/validators';
import { ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import type { TemplateFormValues, TemplateType } from '#/records/intakeForms/templates/EditableItem';
import { QuestionnaireItemEditor } from './editor/QuestionnaireItemEditor';

const NAME = 'اسم النموذج';
/** Enter in the name's field does nothing: it must not save a template that has no questions yet. */
const stay = () => undefined;

type Props = {
  initialFocusRef: RefObject<TextInput | null>;
  /**
   * Reaches only the footer; the fields are the same for a new and an existing template.
   */
  isEditMode: boolean;
  /**
   * Reaches only the question editor, since both types are named alike.
   */
  formType: TemplateType;
};

export const FormTemplateFormContent = ({ initialFocusRef, isEditMode, formType }: Props) => (
  <>
    <ResponsiveLayerScrollView contentContainerClassName="p-4 pt-1">
      <SubmitOnEnter onSubmit={stay}>
        <TextField<TemplateFormValues>
          ref={initialFocusRef}
          name="name"
          label={NAME}
          placeholder={NAME}
          validate={required}
          returnKeyType="done"
          testID="template-name"
        />
      </SubmitOnEnter>
      <QuestionnaireItemEditor fieldArrayName="items" formType={formType} />
    </ResponsiveLayerScrollView>
    <AddFooter isEditMode={isEditMode} testID="save-template" />
  </>
);
