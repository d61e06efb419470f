/*
 * Connects one stored note to its row: who may change it, how a change is saved, and what happens
 * to text that cannot be. A save sends the new body together with the one that editing started
 * from, so that a change made elsewhere is noticed and not overwritten. Text that was refused
 * moves to the field for a new note through the unsent-note store. Which note is open is decided
 * by the parent; this component only reports changes.
 */
import { useRef } from 'react';
import { View } from 'react-native';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { validateLength } from '#/components/forms/validators';
import { showToast } from '#/components/toast';
import type { RowOf } from '#/library/data/LiveQuery';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan } from '#/library/permissions/useCan';
import type { createBuildTreatmentNotesQuery } from '#/records/treatments/notes/createBuildTreatmentNotesQuery';
import { NoteRow } from '#/records/treatments/notes/NoteRow';
import { deleteTreatmentNote, saveTreatmentNote } from '#/records/treatments/notes/submitTreatmentNote';
import { useUnsentNote } from '#/records/treatments/notes/unsentNotes';
import { treatmentWriteAbilities } from '#/records/treatments/treatmentAbilities';
import { getFullName } from '#/utils/getFullName';
import { usePageTreatment } from '../pageTreatment';

const logger = createLogger('TreatmentNotes');

/**
 * The beginnings of the message shown after a refused save; the sentence about where the text went
 * is added to them.
 */
const problems = {
  changed: 'غُيّرت الملاحظة أو حُذفت في هذه الأثناء',
  failed: 'لم يُحفظ تعديل الملاحظة',
};

type Props = {
  note: RowOf<typeof createBuildTreatmentNotesQuery>;
  isEditing: boolean;
  onEditingChange: (isEditing: boolean) => void;
};

/** A note of the page's treatment. Nobody edits a note that stands under another member's name. */
export function TreatmentNote({ note, isEditing, onEditingChange }: Props) {
  const { db } = useSystem();
  const treatment = usePageTreatment();
  const memberId = usePermissionChecker()?.memberId;
  const abilities = treatmentWriteAbilities(treatment.isOwn);
  const mayEdit = useCan(abilities.edit).ok;
  const mayDelete = useCan(abilities.delete).ok;
  const authorId = note.created_by_member_id;
  // A note without an author counts as nobody else's, so it stays editable for those with the
  // right. Where the viewer's own member id is unknown, a note with an author counts as another's.
  const isByOther = authorId !== null && authorId !== memberId;
  const { bringBack } = useUnsentNote(treatment.id);
  const confirmDestructiveAction = useConfirmDestructiveAction();

  // Set also without `onBeginEdit`: a long list draws the row anew when somebody scrolls back to it while editing.
  const before = useRef(note.body ?? '');
  // Ends in one of two ways: the change is stored and nothing more happens, or a problem is found
  // and the text is handed over to the new-note field. An overlong text, a refused change and a
  // thrown error all take the second way.
  const save = async (body: string) => {
    const change = { id: note.id, body, before: before.current };
    // Moved on only after `change` has taken the old value. If a note goes from A to B and then to
    // C, the second save must compare with B, which the first one wrote, and not with A.
    before.current = body;
    let problem = validateLength(body);
    try {
      // An overlong text skips the database altogether. A falsy answer means that the stored note
      // no longer matched, which is a different message from a thrown error.
      if (!problem && !(await saveTreatmentNote(db, change))) problem = problems.changed;
    } catch (error) {
      logger.error('A changed note was not stored', error);
      problem = problems.failed;
    }
    if (!problem) return;
    // The stored note stays as it is, and the edited text goes into the field for a new note.
    onEditingChange(false);
    const text = `${problem}. نقلنا ما كتبته إلى حقل الملاحظة الجديدة.`;
    // The text goes into the field and the toast repeats the message, since the field sits at the
    // top of the list and may be scrolled out of sight.
    bringBack(body, text);
    showToast({ id: 'note-not-changed', text, tone: 'error' });
  };

  const remove = async () => {
    try {
      await deleteTreatmentNote(db, note.id);
    } catch (error) {
      logger.error('A note was not deleted', error);
      showToast({ id: 'note-not-deleted', text: 'تعذّر حذف الملاحظة. يرجى إعادة المحاولة.', tone: 'error' });
    }
  };
  const author = getFullName({ first_name: note.author_first_name, last_name: note.author_last_name });
  // The author is named only for a colleague's note whose author has a name; otherwise the title
  // is the general one.
  const askToRemove = () =>
    confirmDestructiveAction({
      title: isByOther && author ? `حذف ملاحظة ${author}؟` : 'حذف الملاحظة؟',
      message: 'لا يمكن استرجاعها بعد الحذف.',
      destructiveActionLabel: 'حذف',
      // The promise can be dropped, because `remove` catches and reports its own errors.
      onDestructiveActionPress: () => void remove(),
    });

  return (
    <View className="max-w-3xl px-edge">
      <NoteRow
        note={note}
        canEdit={mayEdit && !isByOther}
        isEditing={isEditing}
        onBeginEdit={() => {
          // Taken at the moment when editing begins and not on later renders: the live query may
          // bring in a newer body meanwhile, and comparing with that one would hide the conflict.
          before.current = note.body ?? '';
          onEditingChange(true);
        }}
        onEndEdit={() => onEditingChange(false)}
        onSave={save}
        onDelete={mayDelete ? askToRemove : undefined}
      />
    </View>
  );
}
