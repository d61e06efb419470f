/*
 * Opens one filled-in form in a full-screen layer and connects its three ways to change: saving,
 * finalising and deleting. The live row from useFilledForm supplies the initial values and, with
 * the member's right to edit, decides between the submit footer and the read-only one. Saving and
 * finalising go through the same submit handler; the shared ref isFinalizing tells it which of the
 * two was pressed. Deleting stops following the row first, so that the layer doesn't report its
 * own deletion as a missing form.
 */
import { type RefObject, useRef, useState } from 'react';
import { useForm } from 'react-final-form';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { Button, ButtonText } from '#/components/Button';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { DOT } from '#/components/lists/WholeParts';
import { useRefusalText } from '#/components/permissions/useRefusalText';
import { showToast } from '#/components/toast';
import { useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { useCan } from '#/library/permissions/useCan';
import { usePatientName } from '#/records/patients/usePatientName';
import { NAMELESS_FORM } from '../filled/namelessForm';
import { deleteFilledForm } from './deleteFilledForm';
import { FilledFormBody } from './FilledFormBody';
import { FOOTER_BUTTON, ReadOnlyFooter, SubmitFooter } from './footers';
import { useFilledForm } from './useFilledForm';
import { useQuestionnaireSubmit } from './useQuestionnaireSubmit';

type Props = {
  patientId: string;
  /** None while the layer is closed. */
  filledFormId: string | null;
  onClose: () => void;
};

/** Where a patient's questionnaire is filled in, finalised and read. */
export function FilledFormViewer({ filledFormId, ...props }: Props) {
  // While the layer is closing, it goes on showing its form.
  const [shownId, setShownId] = useState(filledFormId);
  // Setting state during render makes React render again at once, and the comparison ends that
  // after one round. Null isn't taken over: when the id goes from "a" to null, shownId stays "a"
  // and just isOpen turns false.
  if (filledFormId !== null && filledFormId !== shownId) setShownId(filledFormId);
  if (shownId === null) return null;
  // The key gives each form a layer with fresh state, so that no deletion flag, finalising flag or
  // last shown form carries over to the next one.
  return <FilledFormLayer key={shownId} filledFormId={shownId} isOpen={filledFormId !== null} {...props} />;
}

type LayerProps = Props & { filledFormId: string; isOpen: boolean };

function FilledFormLayer({ patientId, filledFormId, isOpen, onClose }: LayerProps) {
  const { db } = useSystem();
  const { ok: isEditable, reasons } = useCan({ on: 'patients', action: 'edit' });
  // Hooks must run on each render, so the text is also asked for when editing is allowed; the body
  // receives it only when it is not.
  const refusal = useRefusalText(reasons, 'ليس لديك صلاحية لتعديل نماذج المرضى');
  const confirm = useConfirmDestructiveAction();
  const [isDeleting, setIsDeleting] = useState(false);
  // A successful deletion leaves the flag set until the layer has closed. Cleared here, it doesn't
  // keep the form from being followed if the same id is opened again.
  if (isDeleting && !isOpen) setIsDeleting(false);
  // While the row isn't followed, the hook returns what it showed last.
  const form = useFilledForm({ patientId, filledFormId, isFollowed: isOpen && !isDeleting });
  const isOpenForAnswers = isEditable && form?.state === 'open';

  // A ref, since the submit handler reads it within the same press; a state would show its new
  // value only after the next render.
  const isFinalizing = useRef(false);
  // Without a questionnaire the handler writes nothing, so a submit that still comes through after
  // the form is locked has no effect.
  const save = useQuestionnaireSubmit({
    filledFormId,
    questionnaire: isOpenForAnswers ? form.questionnaire : undefined,
    isFinalizing,
    onClose,
  });

  const remove = async () => {
    // Has to come before the deletion, or the live query could report the form as missing while
    // the layer is still open.
    setIsDeleting(true);
    try {
      await deleteFilledForm(db, filledFormId);
      onClose();
    } catch (error) {
      // The form is still wanted on the screen, so it follows the stored row again and the layer
      // stays open.
      setIsDeleting(false);
      showToast({ id: 'form-not-deleted', text: explainFailure(error, 'تعذّر حذف النموذج'), tone: 'error' });
    }
  };
  const title = form?.questionnaire?.title || NAMELESS_FORM;
  const patientName = usePatientName(patientId);
  const askToDelete = () =>
    confirm({
      about: [title, patientName].filter(Boolean).join(DOT),
      message: 'سيُحذف النموذج مع إجاباته نهائياً ولا يمكن استعادته.',
      destructiveActionLabel: 'حذف',
      onDestructiveActionPress: () => void remove(),
    });
  // Depends on the right to edit and not on the form being open, so final and unreadable forms can
  // be deleted too.
  const onDelete = isEditable && form?.state !== 'missing' ? askToDelete : undefined;

  return (
    <FormLayer
      title={title}
      about={patientName}
      // Patients fill it in on the clinic's tablet.
      isFullScreen
      testID="filled-form"
      // Reading the form takes only a moment: a layer that opens before would flicker.
      isOpen={isOpen && form !== undefined}
      onClose={onClose}
      wrapperProps={{ initialValues: form?.values, keepDirtyOnReinitialize: true, onSubmit: save }}
      footer={
        isOpenForAnswers ? (
          <SubmitFooter
            submitLabel="حفظ النموذج"
            extraActions={<FinalizeButton isFinalizing={isFinalizing} />}
            onDelete={onDelete}
          />
        ) : (
          <ReadOnlyFooter onClose={onClose} onDelete={onDelete} />
        )
      }
    >
      {form && <FilledFormBody form={form} refusal={isEditable ? undefined : refusal} />}
    </FormLayer>
  );
}

/** Finalises the form, and stores the typed answers in the same write. */
function FinalizeButton({ isFinalizing }: { isFinalizing: RefObject<boolean> }) {
  const form = useForm();
  const { isLoading, onPress: submit } = useSubmitProps();
  const finalize = async () => {
    // Asks the form itself, as a quick second press may come before the button is rendered as
    // disabled. That press would otherwise lower the flag below while the first is still saving.
    if (form.getState().submitting) return;
    // Must be set before submitting and stay set until that ends: the handler reads it to check
    // required answers, to write the final date and to keep the layer open.
    isFinalizing.current = true;
    await submit();
    isFinalizing.current = false;
  };
  return (
    <Button
      variant="outline"
      action="secondary"
      className={FOOTER_BUTTON}
      isDisabled={isLoading}
      onPress={finalize}
      testID="finalize-filled-form"
    >
      <ButtonText>اعتماد النموذج</ButtonText>
    </Button>
  );
}
