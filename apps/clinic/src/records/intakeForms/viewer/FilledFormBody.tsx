/*
 * Picks what the layer shows for the state that useFilledForm reports: a notice if the questions
 * can't be read or the form is missing, otherwise the questions, locked once the form is final or
 * a refusal is given. When an open form turns final or missing, UnsavedAnswers is mounted, and it
 * takes the typed answers from the surrounding form. The body therefore has to stand inside the
 * form that holds the answers, as it does in FilledFormViewer.
 */
import FileQuestion from 'lucide-react-native/icons/file-question-mark';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { useFormState } from 'react-final-form';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { NoticeBox } from '#/components/NoticeBox';
import { useSystemStatus } from '#/library/data/liveQueries';
import { QuestionnaireRenderer } from './QuestionnaireRenderer';
import { UnsavedAnswers } from './UnsavedAnswers';
import type { FilledForm } from './useFilledForm';

const icon = stateIcon(FileQuestion);

type Props = {
  form: FilledForm;
  /** Why the member can't change it; undefined if they can. */
  refusal: string | undefined;
};

/** The questions of a form, or why there are none. */
export function FilledFormBody({ form: { state, questionnaire, values }, refusal }: Props) {
  // This state comes without a questionnaire, so it has to be handled before the check below,
  // which would leave the layer blank.
  if (state === 'unreadable') {
    return (
      <NonIdealState
        variant="compact"
        icon={icon}
        title="تعذّرت قراءة هذا النموذج"
        subtitle="أسئلته محفوظة بصيغة غير معروفة."
        testID="unreadable-form"
      />
    );
  }
  // The questionnaire is there only if the form had been shown before it went missing. An id that
  // never had a row gets the notice alone.
  if (state === 'missing') {
    return (
      <>
        {questionnaire && (
          <UnsavedAnswers
            questionnaire={questionnaire}
            stored={values}
            reason="حُذف هذا النموذج في هذه الأثناء، ولم تُحفظ هذه الإجابات:"
          />
        )}
        <MissingForm />
      </>
    );
  }
  if (!questionnaire) return null;
  // A final form explains itself through UnsavedAnswers, so the refusal is left out then, even for
  // a member who may not edit.
  const isFinal = state === 'final';
  return (
    <>
      {isFinal && (
        <UnsavedAnswers
          questionnaire={questionnaire}
          stored={values}
          reason="اعتُمد هذا النموذج في هذه الأثناء، ولم تُحفظ هذه الإجابات:"
        />
      )}
      {!isFinal && refusal && <NotSavedYet refusal={refusal} />}
      <QuestionnaireRenderer questionnaire={questionnaire} readOnly={isFinal || refusal !== undefined} />
    </>
  );
}

/** For answers that can't be saved any more, as when a colleague archives the patient while somebody types. */
function NotSavedYet({ refusal }: { refusal: string }) {
  // Subscribing to this flag alone spares a render at each keystroke.
  const { dirty } = useFormState({ subscription: { dirty: true } });
  if (!dirty) return null;
  return (
    <NoticeBox role="alert" tone="warning" icon={TriangleAlert} className="mb-4">
      {`لم يُحفظ ما أدخلته بعد. ${refusal}`}
    </NoticeBox>
  );
}

/**
 * Until the first sync is completed the row may still arrive, so the sync state is shown instead
 * of saying that the form wasn't found.
 */
function MissingForm() {
  const { isFirstSyncCompleted } = useSystemStatus();
  if (!isFirstSyncCompleted) return <FirstSyncState variant="compact" name="النموذج" testID="missing-form" />;
  return (
    <NonIdealState
      variant="compact"
      icon={icon}
      title="لم نعثر على هذا النموذج"
      subtitle="حُذف، أو لم يصل إلى هذا الجهاز بعد."
      testID="missing-form"
    />
  );
}
