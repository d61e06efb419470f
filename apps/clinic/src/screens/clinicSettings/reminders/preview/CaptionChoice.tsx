/*
 * Renders the current option's label as a pressable word and lists all options in a
 * ResponsiveMenu. The component keeps no choice of its own: a press passes the option's value to
 * onChange, and the word changes when the parent hands back a new value.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import { Pressable } from 'react-native';
import { Icon } from '#/components/Icon';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { Text } from '#/components/Text';
import { useIsTouch } from '#/components/viewport';
import { mergeClasses } from '#/utils/mergeClasses';

type Props<Value extends string | null> = {
  value: Value;
  /**
   * Must include the current value, since the visible word and the spoken name both take their
   * label from here.
   */
  options: readonly { value: Value; label: string }[];
  onChange: (value: Value) => void;
  /** The name of the choice for screen readers, which read it without the sentence around it. */
  label: string;
  testIDPrefix: string;
};

/**
 * Turns null into a usable key and test id, such as "message-preview-gender-none". A list that
 * holds null must therefore not also hold the string "none".
 */
const keyOf = (value: string | null) => value ?? 'none';

/** A word within a sentence that opens a menu of alternatives. */
export function CaptionChoice<Value extends string | null>({
  value,
  options,
  onChange,
  label,
  testIDPrefix,
}: Props<Value>) {
  // Touch screens get a taller target; elsewhere the word keeps the height of its line.
  const isTouch = useIsTouch();
  const current = options.find((option) => option.value === value)?.label;
  return (
    <ResponsiveMenu
      label={label}
      placement="bottom right"
      trigger={(trigger) => (
        <Pressable
          role="button"
          aria-label={`${label}: ${current}`}
          testID={testIDPrefix}
          className={mergeClasses('shrink flex-row items-center gap-1 rounded-sm', isTouch && 'min-h-10')}
          {...trigger}
        >
          <Text className="shrink font-medium text-sm text-typography-700">{current}</Text>
          <Icon as={ChevronDown} className="size-3.5 text-typography-600" />
        </Pressable>
      )}
    >
      {({ Item, Label }) =>
        options.map((option) => (
          <Item
            key={keyOf(option.value)}
            isChecked={option.value === value}
            onPress={() => onChange(option.value)}
            textValue={option.label}
          >
            <Label testID={`${testIDPrefix}-${keyOf(option.value)}`}>{option.label}</Label>
          </Item>
        ))
      }
    </ResponsiveMenu>
  );
}
