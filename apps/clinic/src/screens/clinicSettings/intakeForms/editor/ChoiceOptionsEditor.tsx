/*
 * Edits the options of one question without keeping a copy of them. Each change builds a new array
 * and sends it whole through `onUpdate` under the question's `linkId`; the fields then show what
 * comes back in `item`. Options have no id, so their place in the array identifies them in every
 * change.
 */
import { MAX_TEXT_LENGTH } from '@quorvelane/domain/tables';
import Plus from 'lucide-react-native/icons/plus';
import X from 'lucide-react-native/icons/x';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { IconButton } from '#/components/IconButton';
import { Text } from '#/components/Text';
import { TextBox } from '#/components/TextBox';
import { useLocale } from '#/library/locale/LocaleProvider';
import { codeOfOption } from '#/records/intakeForms/templates/codeOfOption';
import type { EditableItem, EditableOption } from '#/records/intakeForms/templates/EditableItem';
import type { OnUpdate } from './useEditableItems';

type Props = { item: EditableItem; onUpdate: OnUpdate };

/** Edits the options from which a question is answered. */
export function ChoiceOptionsEditor({ item: { linkId, options }, onUpdate }: Props) {
  const { numberFormatter } = useLocale();
  // From the first added option on, each new field gets the focus; those that were there at first don't.
  const [isAdding, setIsAdding] = useState(false);
  // Replaces the whole list, so callers must pass the untouched options along too.
  const change = (changed: readonly EditableOption[]) => onUpdate(linkId, 'options', changed);
  const add = () => {
    // Has to be set by the time the new field mounts, since `autoFocus` takes effect only then.
    // Fields that are already there keep their state.
    setIsAdding(true);
    // Appended with an empty code, which is filled in as soon as text is typed.
    change([...options, { code: '', display: '' }]);
  };
  const addButton = useRef<View>(null);
  const remove = (place: number) => {
    // Otherwise the focus would be lost with the removed button, and Tab would start at the top of the form.
    addButton.current?.focus();
    // Later options move up: removing place 1 of A, B, C leaves A, C, and C is now at place 1. The
    // fields still show the right text although their keys are places, because each takes its
    // value from `display`.
    change(options.filter((_, at) => at !== place));
  };
  // The code is derived anew from the text at each keystroke, so the two can't drift apart. The
  // other options are passed on as the same objects.
  const rename = (place: number, display: string) =>
    change(options.map((option, at) => (at === place ? { ...option, display, code: codeOfOption(display) } : option)));

  return (
    <View className="gap-1" testID="question-options">
      <View className="flex-row items-center justify-between">
        <Text className="font-medium text-sm text-typography-800">الخيارات</Text>
        <Button ref={addButton} variant="link" size="sm" onPress={add} className="px-0" testID="add-option">
          <ButtonIcon as={Plus} />
          <ButtonText>إضافة خيار</ButtonText>
        </Button>
      </View>
      {options.length === 0 && <Text className="text-sm text-typography-500">أضف خيارًا واحدًا على الأقل</Text>}
      <View className="gap-2 sm:-me-2 sm:flex-row sm:flex-wrap sm:gap-x-0">
        {options.map(({ display }, place) => {
          // Counted from one, so place 0 is labelled as option 1, in the digits of the reader's
          // locale. The delete button also uses this name while the option has no text.
          const name = `خيار ${numberFormatter.format(place + 1)}`;
          return (
            // biome-ignore lint/suspicious/noArrayIndexKey: options have no id
            <View key={place} className="flex-row items-center gap-2 sm:w-1/2 sm:pe-2">
              <View className="min-w-0 flex-1">
                <TextBox
                  aria-label={name}
                  placeholder={name}
                  autoFocus={isAdding}
                  value={display}
                  maxLength={MAX_TEXT_LENGTH}
                  onChangeText={(text) => rename(place, text)}
                  className="text-sm web:pointer-fine:h-9"
                  testID={`option-${place}`}
                />
              </View>
              <IconButton
                icon={X}
                label={`حذف ${display || name}`}
                hitSlop={8}
                className="size-7"
                iconClassName="size-4 text-error-600"
                onPress={() => remove(place)}
                testID={`delete-option-${place}`}
              />
            </View>
          );
        })}
      </View>
    </View>
  );
}
