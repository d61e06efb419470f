/*
 * Holds the field for a new note, whose text lives in the unsent-note store under the treatment's
 * id and not in this component. Submitting empties the store, writes the note to the database, and
 * puts the text back with a message if the write fails. The same store receives edits of existing
 * notes that could not be saved, so their text and message appear here as well.
 */
import { Field } from '#/components/Field';
import { validateLength } from '#/components/forms/validators';
import { QuickAddInput } from '#/components/notes/QuickAddInput';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { submitTreatmentNote } from '#/records/treatments/notes/submitTreatmentNote';
import { useUnsentNote } from '#/records/treatments/notes/unsentNotes';

const logger = createLogger('TreatmentNotes');

/** Where the next note is written. */
export function NewNote({ treatmentId }: { treatmentId: string }) {
  const { db } = useSystem();
  const memberId = usePermissionChecker()?.memberId ?? null;
  const { text, problem, write, bringBack } = useUnsentNote(treatmentId);
  const lengthError = validateLength(text);
  // The length comes first, since it concerns the text as it is now, while the stored problem
  // tells of an earlier attempt.
  const error = lengthError ?? problem;
  const body = text.trim();

  const add = async () => {
    // Repeats the button's disabled condition, because the input can also be submitted from the
    // keyboard. Text of spaces alone trims to nothing and is not stored.
    if (!body || lengthError) return;
    // Emptied before the wait, so that submitting again meanwhile finds no text and does not store
    // the note twice.
    write('');
    try {
      await submitTreatmentNote(db, { treatmentId, memberId, body });
    } catch (error) {
      logger.error('A note was not stored', error);
      bringBack(body, 'لم تُحفظ الملاحظة. بقي نصّها هنا، ويمكن إعادة المحاولة.');
    }
  };

  return (
    <Field label="ملاحظة جديدة" error={error} isValidatable={Boolean(error)} messageClassName="mb-0">
      {() => (
        <QuickAddInput
          multiline
          value={text}
          onChangeText={write}
          onSubmit={add}
          placeholder="ما جرى في الجلسة وما يجب تذكّره"
          submitLabel="إضافة الملاحظة"
          isSubmitDisabled={!body || Boolean(lengthError)}
          inputTestID="new-treatment-note"
          submitTestID="add-treatment-note"
        />
      )}
    </Field>
  );
}
