/*
 * Puts the template form into a layer and saves it. `opened` plays two parts: it fills the fields,
 * and at saving it supplies the ids and the type, which the fields don't edit. The id that comes
 * back from `submitTemplate` goes on to `onSaved`.
 */
import { useRef } from 'react';
import type { TextInput } from 'react-native';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { useSystem } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import type { TemplateFormValues, TemplateType } from '#/records/intakeForms/templates/EditableItem';
import { submitTemplate } from '#/records/intakeForms/templates/submitTemplate';
import { FormTemplateFormContent } from './FormTemplateFormContent';
import { SCOPE } from './intakeFormsContext';

export type OpenedTemplate = TemplateFormValues & {
  /** Absent for a new template. */
  id?: string;
  /**
   * The version that the form was filled from. A save passes it on, and the new version names it
   * in `derivedFrom`.
   */
  versionId?: string;
  type: TemplateType;
};

const FAILED = 'تعذّر حفظ النموذج';

type Props = { opened: OpenedTemplate; isOpen: boolean; onClose: () => void; onSaved: (id: string) => void };

/** The form that adds or edits a template. */
export function TemplateFormLayer({ opened, isOpen, onClose, onSaved }: Props) {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const nameField = useRef<TextInput>(null);
  const save = useSaveRecord<OpenedTemplate, OpenedTemplate>({
    save: async (values, { id: editId, versionId: openedVersionId, type }) => {
      // Without `editId` a new template is created, so the id has to be taken from the result.
      const { id } = await submitTemplate(db, { values, editId, openedVersionId, type, organizationId });
      return { ...values, id };
    },
    // The type allows a missing id, and then there is no row to report.
    onSave: ({ id }) => id && onSaved(id),
    onClose,
    failures: { notStored: FAILED, incomplete: FAILED },
    scope: SCOPE,
  });
  // `initialValuesEqual` always answers true, so a new `opened` object doesn't count as changed
  // initial values and can't reset what is being typed. The layer's own scroll view is off because
  // the content brings one.
  return (
    <FormLayer
      title={opened.id ? 'تعديل النموذج' : 'إضافة نموذج'}
      isOpen={isOpen}
      onClose={onClose}
      size="lg"
      useScrollView={false}
      initialFocusRef={nameField}
      testID="template-form"
      wrapperProps={{ initialValues: opened, initialValuesEqual: () => true, onSubmit: save }}
    >
      <FormTemplateFormContent
        initialFocusRef={nameField}
        isEditMode={opened.id !== undefined}
        formType={opened.type}
      />
    </FormLayer>
  );
}
