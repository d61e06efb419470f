import { Pressable, View } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { Text } from '../Text';
import { getMonthNames } from './monthGrid';

export const gridButton = (isChosen: boolean) => ({
  box: mergeClasses(
    'h-[40px] w-[80px] items-center justify-center rounded-md active:bg-background-200 web:hover:bg-background-100',
    isChosen && 'bg-primary-600 web:hover:bg-primary-700',
  ),
  text: isChosen ? 'font-semibold text-background-0 text-sm' : 'text-sm',
});

type Props = {
  year: number;
  month: number;
  onYearMonthChange: (year: number, month: number) => void;
  onNavigateBack: () => void;
  width: number;
};

/** The months of a year. */
export function MonthSelectView({ year, month, onYearMonthChange, onNavigateBack, width }: Props) {
  const { locale } = useLocale();
  return (
    <View className="flex-row flex-wrap justify-around gap-y-4 py-4" style={{ width }}>
      {getMonthNames(locale).map(({ name, index }) => {
        const look = gridButton(index === month);
        return (
          <Pressable
            key={index}
            role="button"
            aria-pressed={index === month}
            onPress={() => {
              onYearMonthChange(year, index);
              onNavigateBack();
            }}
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
