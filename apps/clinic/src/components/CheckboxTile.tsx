/*
 * Draws a checkbox as a bordered tile with a title, a description and a note. The whole tile is
 * one press target, and the box inside is just a picture of `isChecked`. As the state belongs to
 * the parent, a press hands over the opposite value and waits for new props. The title is the
 * accessible name, while the smaller texts are tied to the tile as its description.
 */
import { useId } from 'react';
import { Pressable, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { CheckboxBox } from './Checkbox';
import { Text } from './Text';

/**
 * `value` must differ between tiles shown together, as `tile-${value}` would otherwise stand for
 * two elements.
 */
type Props = {
  /** The option's value; it also gives the element its id. */
  value: string;
  title: string;
  description?: string;
  note?: string;
  noteTone?: 'muted' | 'error';
  isChecked: boolean;
  isDisabled?: boolean;
  onChange: (isChecked: boolean) => void;
  onBlur?: () => void;
  testID?: string;
  className?: string;
};

/** One of several choices that need a word of explanation. */
export function CheckboxTile({
  value,
  title,
  description,
  note,
  noteTone = 'muted',
  isChecked,
  isDisabled = false,
  onChange,
  onBlur,
  testID,
  className,
}: Props) {
  // The `aria-label` replaces the tile's content as its name, so the description and note would go
  // unspoken without this link. Their wrapper is drawn even when both are empty, which keeps the
  // id pointing at an element.
  const explanationId = useId();
  // Being checked is tested first: a tile that is both checked and disabled keeps the checked
  // colours at full strength, though it takes no presses.
  const state = isChecked
    ? 'border-primary-500 bg-primary-50'
    : isDisabled
      ? 'border-typography-200 opacity-60'
      : 'border-typography-200';
  return (
    <Pressable
      role="checkbox"
      aria-checked={isChecked}
      aria-label={title}
      {...{ 'aria-describedby': explanationId }}
      nativeID={`tile-${value}`}
      disabled={isDisabled}
      testID={testID}
      onBlur={onBlur}
      onPress={() => onChange(!isChecked)}
      className={mergeClasses('flex-row items-start gap-3 rounded border p-3', state, className)}
    >
      <CheckboxBox isChecked={isChecked} className="mt-0.5" />
      <View className="flex flex-1 flex-col gap-0 pe-4">
        <Text className={isChecked ? 'font-semibold' : undefined}>{title}</Text>
        <View nativeID={explanationId}>
          {description ? <Text className="mt-1 text-typography-500 text-xs">{description}</Text> : null}
          {note ? (
            <Text
              className={mergeClasses('mt-1 text-xs', noteTone === 'error' ? 'text-error-600' : 'text-typography-500')}
            >
              {note}
            </Text>
          ) : null}
        </View>
      </View>
    </Pressable>
  );
}
