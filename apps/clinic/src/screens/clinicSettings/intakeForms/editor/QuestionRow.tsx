/*
 * Shows one question of a template, either as a compact row or, while it is open, as an editor in
 * the same draggable frame. The parent decides which row is open; the row fetches its own item by
 * id, so the item needn't be passed down. Most edits leave through `onUpdate` at each keystroke or
 * press, but the answer type is a form field that writes to the item's place in the array. Closing
 * therefore has nothing left to save.
 */
import { MAX_TEXT_LENGTH } from '@quorvelane/domain/tables';
import Pencil from 'lucide-react-native/icons/pencil';
import Trash from 'lucide-react-native/icons/trash-2';
import { memo, useEffect, useRef } from 'react';
import { View } from 'react-native';
import { Checkbox } from '#/components/Checkbox';
import { SelectField } from '#/components/forms/fieldKit/choiceFields';
import { SubmitOnEnter } from '#/components/forms/SubmitOnEnter';
import { IconButton } from '#/components/IconButton';
import { LabelledTextBox } from '#/components/LabelledTextBox';
import { DraggableWithHandle } from '#/components/moving/DraggableWithHandle';
import { Text } from '#/components/Text';
import { hasOptions } from '#/records/intakeForms/questionnaire/questionnaire';
import type { EditableItem, TemplateFormValues } from '#/records/intakeForms/templates/EditableItem';
import { EditedRowEnd } from '#/screens/clinicSettings/EditedRowEnd';
import { ANSWER_TYPES } from './answerTypes';
import { ChoiceOptionsEditor } from './ChoiceOptionsEditor';
import { type ItemsName, type OnUpdate, useEditableItem, useItemPlace } from './useEditableItems';

const UNNAMED = 'حقل غير مُسمّى';

/** Lets browsers skip rows out of sight: painting a hundred took half the time of each keystroke above them. */
const IN_SIGHT = 'web:[content-visibility:auto] web:[contain-intrinsic-height:auto_44px]';
/** Draws the focus ring inside the button, since the row clips what reaches beyond it. */
const RING = 'web:focus-visible:-outline-offset-2';

type Props = {
  id: string;
  fieldArrayName: ItemsName;
  isOpen: boolean;
  /**
   * The callbacks receive the id, so the parent can give the same functions to every row. A new
   * function for each row and render would make the memoization useless.
   */
  onOpen: (id: string) => void;
  /** A new object moves the focus to the row's edit button. */
  reached?: object;
  onClose: (id: string) => void;
  onUpdate: OnUpdate;
  onDelete: (id: string) => void;
};

/** One question, or its editor while it is open. Memoized, since there may be a hundred. */
export const QuestionRow = memo(function QuestionRow({
  id,
  isOpen,
  reached,
  onOpen,
  onClose,
  onDelete,
  ...editor
}: Props) {
  // Read here and not passed as a prop. It can be missing, and the row then renders nothing.
  const item = useEditableItem(editor.fieldArrayName, id);
  const editButton = useRef<View>(null);
  // Runs after the render is on screen, so a row that closes and gets a new `reached` at once
  // already has its edit button again. While the row is open there is no such button, and nothing
  // is focused. Passing the same object again doesn't move the focus.
  useEffect(() => {
    if (reached) editButton.current?.focus();
  }, [reached]);
  // Has to stay below the hooks, which must run in the same order on every render.
  if (!item) return null;
  const { text, type, required } = item;
  if (isOpen) {
    // Serves both Enter in the editor's fields and the editor's own close button.
    const close = () => onClose(id);
    return (
      <DraggableWithHandle
        id={id}
        label={text || UNNAMED}
        handleClassName="mt-6 h-11"
        className="-mx-4 items-start gap-0 border-outline-200 border-y bg-primary-50 py-3 pe-4"
      >
        <SubmitOnEnter onSubmit={close}>
          <QuestionEditor item={item} onClose={close} onDelete={onDelete} {...editor} />
        </SubmitOnEnter>
      </DraggableWithHandle>
    );
  }
  // The closed row. An empty question shows the placeholder name in italics, and an answer type
  // that isn't in `ANSWER_TYPES` is shown by its raw key. The pencil is mirrored for right-to-left
  // text.
  return (
    <DraggableWithHandle id={id} label={text || UNNAMED} className={`-mx-4 min-h-11 gap-0 pe-2 ${IN_SIGHT}`}>
      <View className="me-2 min-w-0 flex-1" testID={`question-${id}`}>
        <View className="flex-row gap-1">
          <Text numberOfLines={1} className={text ? 'shrink font-medium' : 'shrink text-typography-500 italic'}>
            {text || UNNAMED}
          </Text>
          {required && <Text className="text-error-600">*</Text>}
        </View>
        <Text numberOfLines={1} className="text-typography-500 text-xs">
          {ANSWER_TYPES.find(({ key }) => key === type)?.textValue ?? type}
        </Text>
      </View>
      <View className="rtl:-scale-x-100">
        <IconButton
          ref={editButton}
          icon={Pencil}
          label="تعديل"
          className={RING}
          onPress={() => onOpen(id)}
          testID={`edit-question-${id}`}
        />
      </View>
      <IconButton
        icon={Trash}
        label="حذف"
        className={RING}
        iconClassName="text-error-600"
        onPress={() => onDelete(id)}
        testID={`delete-question-${id}`}
      />
    </DraggableWithHandle>
  );
});

/**
 * The id is left out because `item.linkId` takes its place, and `onClose` comes back without a
 * parameter, since the row has already bound its id.
 */
type EditorProps = Omit<Props, 'id' | 'isOpen' | 'reached' | 'onOpen' | 'onClose'> & {
  item: EditableItem;
  onClose: () => void;
};

/**
 * The fields hold no state of their own: each shows the value in `item`, and a change returns
 * through `onUpdate`. The options appear only for types that have them, so choosing another type
 * in the picker shows or hides them at the next render.
 */
function QuestionEditor({ item, fieldArrayName, onUpdate, onDelete, onClose }: EditorProps) {
  const { linkId, text, type, required } = item;
  return (
    <View className="min-w-0 flex-1 gap-2" testID="question-editor">
      <View className="gap-3 sm:flex-row sm:gap-2">
        <View className="sm:flex-1">
          <LabelledTextBox
            label="عنوان الحقل"
            isValidatable={false}
            placeholder="مثال: هل تعاني من أمراض مزمنة؟"
            autoFocus
            value={text}
            maxLength={MAX_TEXT_LENGTH}
            onChangeText={(typed) => onUpdate(linkId, 'text', typed)}
            // Scrolls far enough to show the whole question, not only this field.
            className="web:scroll-mb-56"
            testID="question-text"
          />
        </View>
        <View className="sm:flex-1">
          <TypeField id={linkId} fieldArrayName={fieldArrayName} />
        </View>
      </View>
      <Checkbox
        label="حقل مطلوب"
        isChecked={required}
        onChange={(isRequired) => onUpdate(linkId, 'required', isRequired)}
        className="self-start"
        testID="question-required"
      />
      {hasOptions(type) && <ChoiceOptionsEditor item={item} onUpdate={onUpdate} />}
      <View className="mt-1">
        <EditedRowEnd what="question" isQuiet onDelete={() => onDelete(linkId)} onClose={onClose} />
      </View>
    </View>
  );
}

/** Memoized, since rendering a picker at each keystroke in the field beside it would be slow. */
const TypeField = memo(function TypeField({ id, fieldArrayName }: Pick<Props, 'id' | 'fieldArrayName'>) {
  // Form fields are addressed by place and not by id, so the place is looked up: the third
  // question of `items` gives `items[2].type`. Since the place comes from a hook, this component
  // can follow a moved question although its own props, two strings, stay the same. Those equal
  // strings are also what lets it skip the renders caused by typing.
  const place = useItemPlace(fieldArrayName, id);
  return (
    <SelectField<TemplateFormValues>
      name={`${fieldArrayName}[${place}].type`}
      label="نوع الحقل"
      isValidatable={false}
      placeholder="اختر نوع الحقل"
      searchable="never"
      clearable={false}
      items={ANSWER_TYPES}
      testID="question-type"
    />
  );
});
