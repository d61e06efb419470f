import { toWesternDigits } from '@quorvelane/domain/arabic';
import { View } from 'react-native';
import { selectOnFocus } from '#/components/selectOnFocus';
import { Text } from '#/components/Text';
import { TextBox } from '#/components/TextBox';
import { useLocale } from '#/library/locale/LocaleProvider';

type Props = {
  label: string;
  value: number;
  /** Called at every change of the text, with 0 once it is empty. */
  onChangeValue: (value: number) => void;
  disabled?: boolean;
  /** Called when the field loses the focus: its value is final then. */
  onDone: () => void;
  testID?: string;
};

/** A row with a label and a small number field. */
export function NumberInput({ label, value, onChangeValue, disabled, onDone, testID }: Props) {
  const { numberFormatter } = useLocale();
  const change = (text: string) => {
    const number = text === '' ? 0 : Number.parseInt(toWesternDigits(text), 10);
    if (number >= 0) onChangeValue(number);
  };
  return (
    <View className="flex-row items-center justify-between gap-3">
      <Text className="shrink text-sm">{label}</Text>
      <TextBox
        aria-label={label}
        inputMode="numeric"
        {...selectOnFocus()}
        maxLength={4}
        // An empty field instead of a zero, which would become part of what is typed next.
        value={value === 0 ? '' : numberFormatter.format(value)}
        onChangeText={change}
        onBlur={onDone}
        isReadOnly={disabled}
        testID={testID}
        className="h-9 w-16 px-2 text-center font-num"
      />
    </View>
  );
}
