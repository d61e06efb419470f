/*
 * Shows the label of the current option in a box and opens a menu of the options when pressed. The
 * caller holds the value: picking an item only passes its key to `onChange`, and the box changes
 * once the new `value` comes back. `Field` puts the label, error and helper around it.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import { Pressable } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Field } from './Field';
import { Icon, type IconComponent } from './Icon';
import { inputLook } from './inputLook';
import { ResponsiveMenu } from './layers/ResponsiveMenu';
import { Text } from './Text';

/**
 * `value` is also the React key and the key that the menu reports, so it must be unique within one
 * list.
 */
type Option<Value extends string> = { value: Value; label: string; icon?: IconComponent; isDisabled?: boolean };

type Props<Value extends string> = {
  label: string;
  /**
   * Null, undefined or a value that no option has shows the placeholder in a paler colour, with no
   * item checked.
   */
  value: Value | null | undefined;
  options: readonly Option<Value>[];
  onChange: (value: Value) => void;
  placeholder?: string;
  /**
   * A text that isn't empty also gives the box its invalid look.
   */
  error?: string;
  helper?: string;
  /**
   * Blocks the whole box, whereas `isDisabled` of an option blocks just that item.
   */
  isDisabled?: boolean;
  testID?: string;
};

/** One of several choices, shown when asked for. */
export function Select<Value extends string>({
  label,
  value,
  options,
  onChange,
  placeholder = 'اختر',
  error,
  helper,
  isDisabled = false,
  testID,
}: Props<Value>) {
  const chosen = options.find((option) => option.value === value);
  return (
    <Field label={label} error={error} helper={helper}>
      {() => (
        <ResponsiveMenu
          label={label}
          placement="bottom right"
          onAction={(key) => onChange(key as Value)}
          trigger={(trigger) => (
            <Pressable
              {...trigger}
              testID={testID}
              role="button"
              aria-label={`${label}: ${chosen?.label ?? placeholder}`}
              disabled={isDisabled}
              className={mergeClasses(
                inputLook({ isInvalid: Boolean(error), isDisabled, isFocused: trigger['aria-expanded'] }),
                'flex-row items-center gap-2',
              )}
            >
              <Text numberOfLines={1} className={mergeClasses('flex-1', !chosen && 'text-typography-500')}>
                {chosen?.label ?? placeholder}
              </Text>
              <Icon as={ChevronDown} className="size-5 text-typography-600" />
            </Pressable>
          )}
        >
          {({ Item, Icon: ItemIcon, Label }) =>
            options.map((option) => (
              <Item
                key={option.value}
                textValue={option.label}
                isChecked={option.value === value}
                isDisabled={option.isDisabled}
              >
                {option.icon && <ItemIcon as={option.icon} />}
                <Label>{option.label}</Label>
              </Item>
            ))
          }
        </ResponsiveMenu>
      )}
    </Field>
  );
}
