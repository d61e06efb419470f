/*
 * Shows one note with its author and time, and lets it be edited in place. The parent decides
 * whether the note is being edited, and the row reports back through callbacks. A single editor
 * object is handed to both the buttons and the text field, so that they act on the same edit.
 */
import { View } from 'react-native';
import { useToday } from '#/components/dates/useToday';
import { InlineNoteControls, InlineNoteField } from '#/components/notes/InlineNote';
import { useInlineNoteEditor } from '#/components/notes/useInlineNoteEditor';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useShortDate } from '#/library/locale/useShortDate';
import { DoctorFace } from '#/records/team/DoctorFace';
import { getFullName } from '#/utils/getFullName';
import { dateAtCurrentLocalTimeToPlainDate } from '#/utils/plainDates';

/**
 * The fields are named as in the notes query. Its left joins leave the author's fields null if no
 * member or profile is found.
 */
type Note = {
  id: string;
  body: string | null;
  created_at: string | null;
  author_user_id: string | null;
  author_first_name: string | null;
  author_last_name: string | null;
};

type Props = {
  note: Note;
  canEdit: boolean;
  /**
   * Held by the parent; the row keeps no editing state of its own and asks for a change through
   * the two callbacks below.
   */
  isEditing: boolean;
  onBeginEdit: () => void;
  onEndEdit: () => void;
  onSave: (text: string) => void;
  /** Undefined if the note may not be deleted. */
  onDelete?: () => void;
};

/** A note with its author and date, edited in place. */
export function NoteRow({ note, canEdit, isEditing, onDelete, ...editing }: Props) {
  // The hook runs on each render, even for a note without a date; only the function it returns is
  // called conditionally.
  const describe = useTimeOfNote();
  // The rest props carry onBeginEdit, onEndEdit and onSave. Naming one of them in the parameters
  // above would take it away from the editor unless it is passed here again.
  const editor = useInlineNoteEditor({ value: note.body, canEdit, isEditing, ...editing });
  const author = getFullName({ first_name: note.author_first_name, last_name: note.author_last_name });
  // Without a creation date nothing is formatted, and the header shows neither a time nor the dot
  // before it.
  const time = note.created_at && describe(note.created_at);
  return (
    <View testID={`treatment-note-${note.id}`} className="flex-row items-start gap-3 py-2.5">
      <DoctorFace userId={note.author_user_id} name={author} className="size-8" />
      <View className="min-w-0 flex-1 gap-0.5">
        {/* Above the text, which would else take half of the fingers that the buttons need. */}
        <View className="z-[1] min-h-6 flex-row items-center gap-2">
          <View className="min-w-0 flex-1 flex-row items-center">
            {author ? (
              <SensitiveText numberOfLines={1} className="min-w-0 shrink font-medium text-typography-700 text-xs">
                {author}
              </SensitiveText>
            ) : null}
            <Text className="shrink-0 text-typography-500 text-xs">
              {author && time ? `\u2002·\u2002${time}` : time}
            </Text>
          </View>
          <InlineNoteControls
            editor={editor}
            canEdit={canEdit}
            isEditing={isEditing}
            onDelete={onDelete}
            testIDPrefix="treatment-note"
            id={note.id}
          />
        </View>
        <InlineNoteField
          editor={editor}
          value={note.body}
          canEdit={canEdit}
          isEditing={isEditing}
          inputTestID={`treatment-note-input-${note.id}`}
        />
      </View>
    </View>
  );
}

/** Formats when a note was written: today's with the time, others with the date. */
const useTimeOfNote = () => {
  const { hourMinuteFormatter } = useLocale();
  const shortDate = useShortDate();
  const today = useToday();
  // Calendar days are compared, not hours passed: just after midnight, a note from ten minutes ago
  // already shows its date. A value that yields no plain date also goes to the short date.
  return (createdAt: string) =>
    dateAtCurrentLocalTimeToPlainDate(createdAt)?.equals(today)
      ? `اليوم، ${hourMinuteFormatter.format(new Date(createdAt))}`
      : shortDate(createdAt);
};
