/*
 * Shows the months as a grid of buttons, three to a row, and reports the number of the one
 * pressed. The year comes from `value` and serves only the spoken label. `gridButton` is shared
 * with the grid of years, so both look alike.
 */
import { Pressable, View } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { noonOf, type PlainDate } from '#/utils/plainDates';
import { Text } from '../Text';
import { getMonthNames } from './monthGrid';

/**
 * The width of 80 set here is also a number in the margin sums of both grids; change them
 * together.
 */
export const gridButton = (isChosen: boolean) => ({
  box: mergeClasses(
    'h-[40px] w-[80px] items-center justify-center rounded-md active:bg-background-200 web:hover:bg-background-100',
    isChosen && 'bg-primary-600 web:hover:bg-primary-700',
  ),
  text: isChosen ? 'font-semibold text-background-0 text-sm' : 'text-sm',
});

type Props = {
  /** Any day of the chosen month. */
  value: PlainDate;
  /**
   * Months count from 1, as in `PlainDate`, since the index is compared with `value.month`.
   */
  onChange: (month: number) => void;
  /**
   * Divided among three columns: 300 gives each button a margin of (100 - 80) / 2 - 1 = 9 on both
   * sides, so it takes 98 of its 100. The spare points keep rounding from pushing the third button
   * to the next row.
   */
  width: number;
};

/** The months of a year. */
export function MonthSelectView({ value, onChange, width }: Props) {
  const { locale, datePickerFormatters } = useLocale();
  return (
    <View className="flex-row flex-wrap justify-around gap-y-4 py-4" style={{ width }}>
      {getMonthNames(locale).map(({ name, index }) => {
        const look = gridButton(index === value.month);
        return (
          <Pressable
            key={index}
            role="button"
            tabIndex={index === value.month ? 0 : -1}
            aria-label={datePickerFormatters.monthYearFormatter.format(noonOf(value.with({ day: 1, month: index })))}
            aria-pressed={index === value.month}
            onPress={() => onChange(index)}
            className={look.box}
            style={{ marginHorizontal: (width / 3 - 80) / 2 - 1 }}
          >
            <Text numberOfLines={1} className={look.text}>
              {name}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}
