import { Pressable, View } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { Text } from '../Text';
import { gridButton } from './MonthSelectView';

export const YEARS_PER_PAGE = 15;
export const pageOfYear = (year: number) => Math.floor(year / YEARS_PER_PAGE);

type Props = {
  value: number;
  displayPageIndex: number;
  onChange: (year: number) => void;
  onNavigateBack: () => void;
  width: number;
};

/** A page of years. */
export function YearSelectView({ value, displayPageIndex, onChange, onNavigateBack, width }: Props) {
  const { datePickerFormatters } = useLocale();
  const years = Array.from({ length: YEARS_PER_PAGE }, (_, index) => displayPageIndex * YEARS_PER_PAGE + index);
  return (
    <View className="flex-row flex-wrap justify-around gap-y-4 py-4" style={{ width }}>
      {years.map((year) => {
        const look = gridButton(year === value);
        return (
          <Pressable
            key={year}
            role="button"
            aria-pressed={year === value}
            onPress={() => {
              onChange(year);
              onNavigateBack();
            }}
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
