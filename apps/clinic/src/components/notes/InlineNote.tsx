/*
 * Shows one note in place, as text or as the box in which it is changed, along with the small
 * buttons that belong to it. The field and the buttons share one `InlineNoteEditor` and hold no
 * draft themselves: typing goes to `setDraft`, leaving the box commits without ending the editing,
 * and the save and cancel buttons end it. Neither part works out the mode by itself, so the parent
 * has to give both the same `isEditing`.
 */
import Check from 'lucide-react-native/icons/check';
import Pencil from 'lucide-react-native/icons/pencil';
import Trash from 'lucide-react-native/icons/trash-2';
import X from 'lucide-react-native/icons/x';
import { Pressable, TextInput, View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon, type IconComponent } from '../Icon';
import { SensitiveText } from '../sensitive/SensitiveText';
import { useIsTouch } from '../viewport';
import type { InlineNoteEditor } from './useInlineNoteEditor';

/** Puts the cursor at the end of the text, where browsers would put it at the beginning. */
const writeOn = ({ target }: { target: unknown }) => {
  // The method is taken off its element here, so `call` must hand the element back as `this`.
  // Where the target has no such method, the optional call does nothing.
  const { value, setSelectionRange } = target as Partial<HTMLTextAreaElement>;
  // Start and end are equal, so no text gets selected: with 12 characters both are 12, which is
  // behind the last one.
  setSelectionRange?.call(target, value?.length ?? 0, value?.length ?? 0);
};

type FieldProps = {
  editor: InlineNoteEditor;
  value: string | null | undefined;
  canEdit: boolean;
  isEditing: boolean;
  inputTestID?: string;
  textClassName?: string;
  size?: 'sm' | 'md';
};

/** A note's text, or the box in which it is being changed. */
export function InlineNoteField({
  editor,
  value,
  canEdit,
  isEditing,
  inputTestID,
  textClassName,
  size = 'md',
}: FieldProps) {
  const textSize = size === 'sm' ? 'text-sm' : 'text-base';
  if (!isEditing) {
    // The handlers may stay attached to a note that can't be edited, because `beginEditing`
    // returns at once if the editor was created without `canEdit`. An empty text is shown as a
    // dash, just like a missing one.
    return (
      <Pressable
        disabled={!canEdit}
        // Not focusable, since keyboards use the button beside it.
        focusable={false}
        tabIndex={-1}
        delayLongPress={350}
        onLongPress={editor.beginEditing}
        accessibilityActions={canEdit ? [{ name: 'longpress', label: 'تعديل الملاحظة' }] : undefined}
        onAccessibilityAction={editor.beginEditing}
        className="w-full"
      >
        <SensitiveText className={mergeClasses('wrap-break-word', textSize, textClassName)}>
          {value || '—'}
        </SensitiveText>
      </Pressable>
    );
  }
  // A press on a button can blur the box first, which already saves a changed draft. Saving then
  // finds nothing new and only ends the editing, while cancelling saves the original text once
  // more.
  return (
    <TextInput
      autoFocus
      multiline
      aria-label="نصّ الملاحظة"
      testID={inputTestID}
      value={editor.draft}
      onChangeText={editor.setDraft}
      onContentSizeChange={editor.autoGrow.onContentSizeChange}
      onFocus={writeOn}
      onBlur={() => editor.commit({ exit: false })}
      className={mergeClasses(
        'w-full resize-none bg-transparent text-start font-sans text-typography-900 outline-0',
        textSize,
      )}
      style={{ height: editor.autoGrow.height }}
    />
  );
}

type ControlsProps = {
  editor: InlineNoteEditor;
  canEdit?: boolean;
  isEditing: boolean;
  /** Undefined if the note may not be deleted. */
  onDelete?: () => void;
  testIDPrefix: string;
  id: string;
};

export function InlineNoteControls({ editor, canEdit = true, isEditing, onDelete, testIDPrefix, id }: ControlsProps) {
  const isTouch = useIsTouch();
  // `name` is used twice: it becomes part of the test ID, so that `save` with the prefix `note`
  // and the ID `7` gives `note-save-7`, and `delete` is the one value that colours the icon as an
  // error.
  const control = (name: string, icon: IconComponent, label: string, onPress: () => void) => (
    <Pressable
      role="button"
      aria-label={label}
      testID={`${testIDPrefix}-${name}-${id}`}
      hitSlop={10}
      onPress={onPress}
      className="size-[24px] items-center justify-center rounded-sm border border-outline-300 active:bg-background-200 web:hover:bg-background-100"
    >
      <Icon
        as={icon}
        className={mergeClasses('size-3.5', name === 'delete' ? 'text-error-600' : 'text-typography-700')}
      />
    </Pressable>
  );
  // Touch screens get the wider gap: each button accepts presses up to 10 beyond its edge, so the
  // areas of close neighbours would overlap.
  return (
    <View className={isTouch ? 'flex-row gap-5' : 'flex-row gap-2'}>
      {isEditing ? (
        <>
          {control('save', Check, 'حفظ الملاحظة', () => editor.commit({ exit: true }))}
          {control('cancel', X, 'إلغاء التعديل', editor.cancel)}
        </>
      ) : (
        <>
          {canEdit && control('edit', Pencil, 'تعديل الملاحظة', editor.beginEditing)}
          {onDelete && control('delete', Trash, 'حذف الملاحظة', onDelete)}
        </>
      )}
    </View>
  );
}
