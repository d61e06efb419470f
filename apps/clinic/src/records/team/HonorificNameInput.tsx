/*
 * Joins a select for the honorific and a text box for the name into one field with a shared label
 * and error. It holds no state: the parent passes both values in and gets each change through its
 * own callback, so the name never contains the honorific. The two controls share an edge, which is
 * why the corners between them aren't rounded and the trigger has no border there.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import { Pressable, View } from 'react-native';
import { Field } from '#/components/Field';
import { Icon } from '#/components/Icon';
import { Select } from '#/components/pickers/Select';
import { Text } from '#/components/Text';
import { TextBox } from '#/components/TextBox';
import { forReader, gendered, type ReaderGender } from '#/library/user/gendered';
import { mergeClasses } from '#/utils/mergeClasses';
import { HONORIFICS, type HonorificKey } from './honorifics';

type Props = {
  label: string;
  name: string;
  onChangeName: (name: string) => void;
  onBlurName: () => void;
  /**
   * Null and the empty string both mean that nothing is chosen yet. A value that is missing from
   * `choices` is still shown, because its label is read from `HONORIFICS`.
   */
  honorific: HonorificKey | '' | null;
  /**
   * Gets a key each time, never null: the select can't be cleared, and a change without an item is
   * ignored.
   */
  onChangeHonorific: (honorific: HonorificKey) => void;
  /** The honorifics to choose from, in this order. */
  choices: readonly HonorificKey[];
  placeholder: string;
  maxLength?: number;
  /**
   * Null and an empty string leave both controls without the invalid look.
   */
  error?: string | null;
  /**
   * Matters only until an honorific is chosen, for the form of the verb in the trigger's
   * accessible name.
   */
  readerGender: ReaderGender;
  /**
   * Goes to the text box as it is; the select and its trigger get it with "-honorific" appended.
   */
  testID: string;
};

const toItem = (key: HonorificKey) => ({ key, textValue: HONORIFICS[key].label });

/** The field of a person's name, with the honorific before it: "الدكتورة هالة". */
export function HonorificNameInput({
  label,
  name,
  onChangeName,
  onBlurName,
  honorific,
  onChangeHonorific,
  choices,
  placeholder,
  maxLength,
  error,
  readerGender,
  testID,
}: Props) {
  const isInvalid = Boolean(error);
  // For `dr_f` this is "الدكتورة". If it is undefined, the trigger shows the grey word "اللقب",
  // and its accessible name asks the reader to choose.
  const chosen = honorific ? HONORIFICS[honorific].label : undefined;
  return (
    <Field label={label} error={error ?? undefined}>
      {(labelId) => (
        <View className="flex-row">
          <Select
            label="اللقب"
            items={choices.map(toItem)}
            selectedKey={honorific ? toItem(honorific) : null}
            onSelectionChange={(item) => item?.key && onChangeHonorific(item.key as HonorificKey)}
            clearable={false}
            testID={`${testID}-honorific`}
            renderTrigger={(trigger, { isOpen }) => (
              <Pressable
                {...trigger}
                role="button"
                aria-label={
                  chosen ? `اللقب: ${chosen}` : forReader(gendered('اختر اللقب', 'اختاري اللقب'), readerGender)
                }
                testID={`${testID}-honorific`}
                className={mergeClasses(
                  'h-11 shrink-0 flex-row items-center gap-1.5 rounded-md rounded-e-none border border-outline-400 border-e-0 bg-background-0 px-3',
                  isOpen && 'border-primary-600',
                  isInvalid && 'border-error-600',
                )}
              >
                <Text className={chosen ? undefined : 'text-typography-500'}>{chosen ?? 'اللقب'}</Text>
                <Icon as={ChevronDown} className="size-4 text-typography-600" />
              </Pressable>
            )}
          />
          <TextBox
            aria-label={label}
            aria-labelledby={labelId}
            value={name}
            onChangeText={onChangeName}
            onBlur={onBlurName}
            placeholder={placeholder}
            maxLength={maxLength}
            isInvalid={isInvalid}
            autoComplete="off"
            testID={testID}
            // Browsers swap a field's own start and end while it has a Latin name, so they need fixed sides.
            className="native:rounded-s-none web:rounded-r-none min-w-0 shrink grow"
          />
        </View>
      )}
    </Field>
  );
}
