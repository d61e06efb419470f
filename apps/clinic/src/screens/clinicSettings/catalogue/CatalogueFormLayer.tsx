import { type ComponentType, useRef } from 'react';
import type { TextInput } from 'react-native';
import { changesSince } from '#/components/forms/changesSince';
import { FORM_ERROR } from '#/components/forms/fieldKit/EnhancedForm';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import type { NameAndColor, NameAndColorFormProps } from '#/components/forms/fieldKit/NameAndColorForm';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { TakenNameError } from '#/utils/TakenNameError';
import type { CatalogueForm, NamedRow } from './useCatalogueForm';

const GONE = 'لم يُحفظ التغيير: حُذف هذا السجل في هذه الأثناء، أو لم يعد متاحًا لك.';

export type SaveNamed = (
  values: { label: string; hex_color: string | null },
  /** Null to add a row. */
  editId: string | null,
) => Promise<string>;

type Props = {
  form: CatalogueForm;
  title: string;
  /** The current rows, to which colleagues may have made changes since the form was opened. */
  rows: readonly NamedRow[];
  content: ComponentType<NameAndColorFormProps>;
  /** Returns the row's id. The message of a `TakenNameError` is shown under the name. */
  save: SaveNamed;
  /** The name of the logger. */
  scope: string;
  testID: string;
};

/** The form that adds or edits a record with a name and a colour, such as a chair or a label. */
export function CatalogueFormLayer({ form, title, rows, content: Content, save, scope, testID }: Props) {
  const nameField = useRef<TextInput>(null);
  const { isOpen, editId, initialValues, close } = form;

  const submit = async (typed: NameAndColor) => {
    const current = rows.find(({ id }) => id === editId);
    if (editId && !current) return { [FORM_ERROR]: GONE };
    // Only what was edited here is replaced: colleagues may have changed the rest meanwhile.
    const { label, hex_color } = { ...(current ?? initialValues), ...changesSince<NameAndColor>(initialValues, typed) };
    try {
      form.mark(await save({ label: (label ?? '').trim(), hex_color: hex_color || null }, editId));
    } catch (error) {
      if (error instanceof TakenNameError) return { label: error.message };
      createLogger(scope).error('A name and a colour were not saved', error);
      return { [FORM_ERROR]: explainFailure(error, 'تعذّر الحفظ') };
    }
    close();
    return undefined;
  };

  return (
    <FormLayer
      title={title}
      isOpen={isOpen}
      onClose={close}
      isBottomAnchorAllowed={false}
      useScrollView={false}
      initialFocusRef={nameField}
      testID={testID}
      wrapperProps={{ initialValues, onSubmit: submit }}
    >
      <Content initialFocusRef={nameField} isEditMode={editId !== null} />
    </FormLayer>
  );
}
