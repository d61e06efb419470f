/*
 * A checkbox with three states over the contacts that are found. Its state is derived from the
 * form's ticks at every render, and a press writes a whole new array back to the same field.
 */
import { Pressable } from 'react-native';
import { CheckboxBox } from '#/components/Checkbox';
import { useIsSubmitting } from '#/components/forms/fieldKit/useIsSubmitting';
import { useKeptField } from '#/components/forms/fieldKit/useKeptField';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { TICKS, type Ticks } from './ticks';

/**
 * Compares the content, since each press makes a new array: ticking and unticking the same
 * contacts leads back to an equal value.
 */
const isEqual = (one: Ticks | undefined, other: Ticks | undefined) =>
  one === other || one?.every((isTicked, index) => isTicked === other?.[index]) === true;

type Props = {
  /** The indexes of the contacts that the search finds. */
  found: readonly number[];
  isSearched: boolean;
};

/** Ticks all that are found with one press, or none of them. */
export function TickFound({ found, isSearched }: Props) {
  const { input } = useKeptField<{ [TICKS]: Ticks }, Ticks>(TICKS, { isEqual });
  const isSubmitting = useIsSubmitting();
  const { numberFormatter } = useLocale();
  const isTicked = found.some((index) => input.value[index]);
  const isPartly = isTicked && found.some((index) => !input.value[index]);
  const tick = () => {
    // A copy, as the form's own value must not change in place. Ticks outside the search keep
    // their state.
    const ticks = [...input.value];
    // Only a full selection is cleared. With found [1, 3], the ticks [true, true, false, false]
    // become [true, true, false, true], and the next press gives [true, false, false, false].
    for (const index of found) ticks[index] = !isTicked || isPartly;
    input.onChange(ticks);
  };
  const isDisabled = isSubmitting || found.length === 0;
  const label = `${isSearched ? 'تحديد النتائج' : 'تحديد الكل'} (${numberFormatter.format(found.length)})`;
  return (
    <Pressable
      role="checkbox"
      aria-checked={isPartly ? 'mixed' : isTicked}
      aria-label={label}
      disabled={isDisabled}
      testID="import-contacts-all"
      onPress={tick}
      className={mergeClasses('min-h-11 flex-row items-center gap-2 self-start rounded-md', isDisabled && 'opacity-40')}
    >
      <CheckboxBox isChecked={isTicked} isIndeterminate={isPartly} />
      <Text className="text-sm">{label}</Text>
    </Pressable>
  );
}
