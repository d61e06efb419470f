/*
 * Draws a text field for a number, with a button on either side to step it unless it is bare. The
 * number belongs to the caller: keys and buttons report it through `onChange`, and it comes back
 * as `value`. The component itself keeps only a draft, the typed text together with the number
 * that it was worth, and shows it as long as that number is still the value. Stepping or leaving
 * the field drops the draft, and leaving also brings the number within its bounds.
 */
import Minus from 'lucide-react-native/icons/minus';
import Plus from 'lucide-react-native/icons/plus';
import { useState } from 'react';
import { Pressable, TextInput, type TextInputProps, View } from 'react-native';
import { useLocale } from '../library/locale/LocaleProvider';
import { mergeClasses } from '../utils/mergeClasses';
import { type StepBounds, stepNumber } from '../utils/stepNumber';
import { type DecimalMark, toPlainNumbers } from '../utils/toPlainNumbers';
import { useFieldMessage } from './Field';
import { Icon, type IconComponent } from './Icon';
import { inputLook } from './inputLook';
import { selectOnFocus } from './selectOnFocus';
import { Text } from './Text';
import { useStepButton } from './useStepButton';
import { useIsTouch } from './viewport';

type Props = Omit<TextInputProps, 'value' | 'onChange' | 'className'> &
  StepBounds & {
    label: string;
    /**
     * Null is an empty field, or one that holds only a sign or a point so far.
     */
    value: number | null;
    onChange: (value: number | null) => void;
    unit?: string;
    /** Formats the number while nobody is typing; by default, as the locale does. */
    format?: (value: number) => string;
    /** Without border and buttons, for a box that the caller draws. */
    isBare?: boolean;
    /** The step that repeats while a button is held; without it, nothing repeats. */
    longPressStep?: number;
    isInvalid?: boolean;
    isDisabled?: boolean;
    isReadOnly?: boolean;
  };

/**
 * Has three results: a number, null where no number has begun yet, and undefined for text that
 * can't become one. Once the marks are plain, "-" gives null, "12." gives 12 and "1a" gives
 * undefined.
 */
const parse = (text: string, decimalMark: DecimalMark): number | null | undefined => {
  const plain = toPlainNumbers(text, decimalMark).trim();
  // A sign or a point alone is the beginning of a number.
  if (/^-?\.?$/.test(plain)) return null;
  // The pattern keeps out forms that `Number` alone would take, such as 1e5 or 0x10. `isFinite`
  // turns away so many digits that the result would be infinite.
  return /^-?\d*\.?\d*$/.test(plain) && Number.isFinite(Number(plain)) ? Number(plain) : undefined;
};

/** A number that people type, or step up and down. */
export function NumberInput({
  label,
  value,
  onChange,
  min,
  max,
  onWrap,
  unit,
  format,
  isBare = false,
  longPressStep,
  isInvalid,
  isDisabled = false,
  isReadOnly = false,
  onFocus,
  onBlur,
  testID,
  ...props
}: Props) {
  const { numberFormatter, decimalMark } = useLocale();
  const message = useFieldMessage();
  // The text as it was typed: it is formatted only once the field has lost the focus, or its number is set elsewhere.
  const [draft, setDraft] = useState<{ text: string; worth: number | null }>();
  // Either one stops both typing and stepping, but only `isDisabled` is passed on to the look of
  // the frame.
  const isFixed = isDisabled || isReadOnly;
  const bounds = { min, max, onWrap };

  const button = (direction: 1 | -1, icon: IconComponent, name: string) => (
    <StepButton
      icon={icon}
      label={`${name} ${label}`}
      isDisabled={isFixed}
      testID={testID && `${testID}-${direction === 1 ? 'increment' : 'decrement'}`}
      onPress={() => {
        // A draft left behind could return: after "12." is typed, a step up shows 13, and a step
        // back to 12 would match the old draft and show "12." again.
        setDraft(undefined);
        onChange(stepNumber(value, direction, 1, bounds));
      }}
      onLongPressRepeat={
        longPressStep
          ? () => {
              setDraft(undefined);
              onChange(stepNumber(value, direction, longPressStep, bounds));
            }
          : undefined
      }
    />
  );

  const text = (
    <>
      <TextInput
        aria-label={label}
        aria-invalid={isInvalid}
        {...message}
        inputMode="decimal"
        {...selectOnFocus(onFocus)}
        editable={!isFixed}
        testID={testID}
        className="h-full min-w-0 flex-1 text-center font-num text-base text-typography-900 outline-0"
        value={draft?.worth === value ? draft.text : value === null ? '' : (format ?? numberFormatter.format)(value)}
        onChangeText={(text) => {
          // For undefined nothing is set, so the field stays with the last text that it accepted.
          const next = parse(text, decimalMark);
          if (next === undefined) return;
          // Keeps "1.50" as typed although its value is 1.5. If the caller then sets 1500, the
          // draft's worth no longer equals the value, and the formatted number is shown instead.
          setDraft({ text, worth: next });
          onChange(next);
        }}
        onBlur={(event) => {
          setDraft(undefined);
          // The bounds wait until the field is left, since with a `min` of 10 the first digit of
          // 15 would otherwise be changed at once. With a `max` of 10, 25 becomes 10; should the
          // bounds cross, `max` wins. A missing `min` falls back on the value itself. An empty
          // field stays empty, whatever the bounds.
          if (value !== null) onChange(Math.min(max ?? Number.POSITIVE_INFINITY, Math.max(min ?? value, value)));
          onBlur?.(event);
        }}
        {...props}
      />
      {unit ? <Text className="pe-1 text-sm text-typography-500">{unit}</Text> : null}
    </>
  );
  // The caller's box has to show an invalid or disabled state itself, as `inputLook` isn't applied
  // here.
  if (isBare) return <View className="h-full flex-row items-center">{text}</View>;
  return (
    <View className={mergeClasses(inputLook({ isInvalid, isDisabled }), 'flex-row items-center px-0')}>
      {button(1, Plus, 'زيادة')}
      {text}
      {button(-1, Minus, 'إنقاص')}
    </View>
  );
}

type StepButtonProps = {
  icon: IconComponent;
  label: string;
  isDisabled: boolean;
  testID?: string;
  onPress: () => void;
  /**
   * Absent where the caller gave no `longPressStep`, or gave 0.
   */
  onLongPressRepeat?: () => void;
};

/**
 * Is a component of its own so that each of the two buttons has its own call of `useStepButton`,
 * which turns presses and holding into the two callbacks.
 */
function StepButton({ icon, label, isDisabled, testID, onPress, onLongPressRepeat }: StepButtonProps) {
  const { handlePressIn, handlePressOut, handlePress } = useStepButton({
    onPress,
    onLongPressRepeat,
    disabled: isDisabled,
  });
  const isTouch = useIsTouch();
  return (
    <Pressable
      role="button"
      aria-label={label}
      disabled={isDisabled}
      // Tab leads from field to field: whoever has a keyboard types the number.
      tabIndex={isTouch ? undefined : -1}
      testID={testID}
      onPressIn={handlePressIn}
      onPressOut={handlePressOut}
      onPress={handlePress}
      className="size-11 shrink-0 items-center justify-center rounded-md active:bg-background-200 web:hover:bg-background-100"
    >
      <Icon as={icon} className={mergeClasses('size-4 text-typography-700', isDisabled && 'opacity-40')} />
    </Pressable>
  );
}
