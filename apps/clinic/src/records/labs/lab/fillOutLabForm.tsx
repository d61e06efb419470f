/*
 * The module turns a lab form into a promise: `fillOutLabForm` opens it and resolves to the
 * filled-in lab, or to null if it is closed. Storing the result is left to the caller.
 */
import { useRef } from 'react';
import type { TextInput } from 'react-native';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { promiseRender } from '#/components/layers/promiseRender';
import { createId } from '#/utils/createId';
import { AddOrEditLabForm } from './AddOrEditLabForm';
import type { LabValues, PendingLab } from './submitAddOrEditLab';

type Props = { initialValues?: LabValues; resolve: (lab: PendingLab | null) => void };

function LabForm({ initialValues, resolve }: Props) {
  const nameField = useRef<TextInput>(null);
  const close = () => resolve(null);
  return (
    <FormLayer
      title="إضافة مخبر"
      isOpen
      onClose={close}
      isBottomAnchorAllowed={false}
      useScrollView={false}
      initialFocusRef={nameField}
      testID="lab-form"
      wrapperProps={{
        initialValues: { phone_numbers: [''], ...initialValues },
        // The id is created before anything is stored, so that the other form can already refer to
        // the lab. `name` is trimmed for display, while `values` stay as typed.
        onSubmit: (values) => resolve({ id: createId(), name: values.name.trim(), values }),
      }}
    >
      <AddOrEditLabForm initialFocusRef={nameField} />
    </FormLayer>
  );
}

/** Asks for a new lab without storing it. The caller must render the modal beside itself. */
export const [fillOutLabForm, FillOutLabFormModal] = promiseRender(LabForm);
