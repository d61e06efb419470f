/*
 * Shows the years that `yearsBeside` gives for the chosen one, in the same three-column grid and
 * with the same buttons as the months. It keeps no state: a press reports the year, and the page
 * follows from the next `value`.
 */
import { Pressable, View } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { Text } from '../Text';
import { yearsBeside } from './dateBeside';
import { gridButton } from './MonthSelectView';

type Props = {
  value: number;
  onChange: (year: number) => void;
  width: number;
};

/** The page of years that has the chosen one. */
export function YearSelectView({ value, onChange, width }: Props) {
  const { datePickerFormatters } = useLocale();
  return (
    <View className="flex-row flex-wrap justify-around gap-y-4 py-4" style={{ width }}>
      {yearsBeside(value).map((year) => {
        // The label is formatted from noon on January 1, so a formatter whose zone lies a few
        // hours away still names this year.
        const look = gridButton(year === value);
        return (
          <Pressable
            key={year}
            role="button"
            tabIndex={year === value ? 0 : -1}
            aria-pressed={year === value}
            onPress={() => onChange(year)}
            className={look.box}
            style={{ marginHorizontal: (width / 3 - 80) / 2 - 1 }}
          >
            <Text className={look.text}>{datePickerFormatters.yearFormatter.format(new Date(year, 0, 1, 12))}</Text>
          </Pressable>
        );
      })}
    </View>
  );
}
