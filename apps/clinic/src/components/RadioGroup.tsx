/*
 * Draws a list of options as radio buttons and reports the value of the one that is pressed. It
 * keeps no choice of its own: the circle is filled only once the caller passes the new `value`
 * back. The keys come from `radioKeys` on the group, and `radioTabIndex` decides for each option
 * whether Tab stops there.
 */
import { Fragment, type ReactNode } from 'react';
import { Pressable, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { useFieldMessage } from './Field';
import { radioKeys, radioTabIndex } from './radioKeys';
import { Text } from './Text';

type Option<Value> = {
  /**
   * Must be unique within the group, as it is also the React key and ends the default `testID`.
   */
  value: Value;
  label: string;
  description?: ReactNode;
  isDisabled?: boolean;
  /** Shown in the place of the label, which is then only spoken. */
  content?: ReactNode;
  /** Shown above this option, to begin a group. */
  heading?: ReactNode;
  /** By default, the group's `testID` followed by the value. */
  testID?: string;
};

type Props<Value extends string> = {
  /**
   * Only spoken: the group doesn't draw it, so a visible title is up to the caller.
   */
  label: string;
  value: Value | undefined;
  options: readonly Option<Value>[];
  /**
   * Also called when the chosen option is pressed again, with the same value.
   */
  onChange: (value: Value) => void;
  isInvalid?: boolean;
  testID?: string;
  className?: string;
};

/** One of a few choices, all of them in sight. */
export function RadioGroup<Value extends string>({
  label,
  value,
  options,
  onChange,
  isInvalid,
  testID,
  className,
}: Props<Value>) {
  const message = useFieldMessage();
  // Found in the same array that is drawn below, so it can be compared by identity. If each option
  // is disabled, it is undefined and matches none.
  const first = options.find(({ isDisabled }) => !isDisabled);
  // A value that is not among the options counts as no choice, while a chosen option that is
  // disabled still counts as one.
  const hasChoice = options.some((option) => option.value === value);
  return (
    <View
      role="radiogroup"
      aria-label={label}
      aria-invalid={isInvalid}
      testID={testID}
      className={className}
      {...message}
      {...radioKeys()}
    >
      {options.map((option) => {
        const isChosen = option.value === value;
        return (
          <Fragment key={option.value}>
            {option.heading}
            <Pressable
              role="radio"
              aria-checked={isChosen}
              aria-label={option.label}
              tabIndex={radioTabIndex(isChosen, option === first, hasChoice)}
              disabled={option.isDisabled}
              testID={option.testID ?? (testID && `${testID}-${option.value}`)}
              onPress={() => onChange(option.value)}
              className={mergeClasses(
                'min-h-11 flex-row items-center gap-2 rounded-md',
                option.isDisabled && 'opacity-40',
              )}
            >
              <View
                className={mergeClasses(
                  'size-5 shrink-0 items-center justify-center rounded-full border bg-background-0',
                  isChosen ? 'border-primary-600' : 'border-outline-400',
                  isInvalid && 'border-error-600',
                )}
              >
                {isChosen && <View className="size-2.5 rounded-full bg-primary-600" />}
              </View>
              <View className="shrink">
                {option.content ?? <Text className="text-sm">{option.label}</Text>}
                {option.description && <Text className="text-typography-500 text-xs">{option.description}</Text>}
              </View>
            </Pressable>
          </Fragment>
        );
      })}
    </View>
  );
}
