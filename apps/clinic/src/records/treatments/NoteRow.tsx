/*
 * Shows one treatment note with an inline editor, and below it the day and author beside the edit
 * and delete controls. The row holds no editing state of its own: the parent passes isEditing and
 * reacts to onBeginEdit, onEndEdit, onSave and onDelete. One editor object, built from the note's
 * body and those callbacks, drives both the text field and the controls.
 */
import { View } from 'react-native';
import { InlineNoteControls, InlineNoteField } from '../../components/notes/InlineNote';
import { useInlineNoteEditor } from '../../components/notes/useInlineNoteEditor';
import { SensitiveText } from '../../components/sensitive/SensitiveText';
import { Text } from '../../components/Text';
import { useLocale } from '../../library/locale/LocaleProvider';
import { getFullName } from '../../utils/getFullName';

type Note = {
  id: string;
  body: string | null;
  created_at: string;
  author_first_name: string | null;
  author_last_name: string | null;
};

type Props = {
  note: Note;
  canEdit: boolean;
  isEditing: boolean;
  onBeginEdit: () => void;
  onEndEdit: () => void;
  onSave: (text: string) => void;
  onDelete: () => void;
};

/** A note with its day and its author, changed where it stands. */
export function NoteRow({ note, canEdit, isEditing, onDelete, ...editing }: Props) {
  const { numericDateWithWeekdayFormatter } = useLocale();
  // The rest props carry onBeginEdit, onEndEdit and onSave. onDelete is taken out beforehand
  // because the controls get it directly. Field and controls must share this one editor, or the
  // buttons would act on a different edit than the field shows.
  const editor = useInlineNoteEditor({ value: note.body, canEdit, isEditing, ...editing });
  // Both name parts may be null. An empty result hides the author together with its leading dot.
  const author = getFullName({ first_name: note.author_first_name, last_name: note.author_last_name });
  return (
    <View className="gap-1 border-outline-200 border-b py-2">
      <InlineNoteField
        editor={editor}
        value={note.body}
        canEdit={canEdit}
        isEditing={isEditing}
        inputTestID={`treatment-note-input-${note.id}`}
      />
      <View className="flex-row items-center gap-1">
        <Text className="text-typography-500 text-xs">
          {numericDateWithWeekdayFormatter.format(new Date(note.created_at))}
        </Text>
        {author ? <SensitiveText className="text-typography-500 text-xs">{`· ${author}`}</SensitiveText> : null}
        <View className="flex-1" />
        {canEdit && (
          <InlineNoteControls
            editor={editor}
            isEditing={isEditing}
            onDelete={onDelete}
            testIDPrefix="treatment-note"
            id={note.id}
          />
        )}
      </View>
    </View>
  );
}
