import { View } from 'react-native';
import { SearchHighlightedText } from '../../../components/HighlightedText';
import { Icon } from '../../../components/Icon';
import { SensitiveText } from '../../../components/sensitive/SensitiveText';
import { Text } from '../../../components/Text';
import { mergeClasses } from '../../../utils/mergeClasses';
import { ToothIcon } from '../../teeth/ToothIcon';
import { ToothNumberListFor } from '../../teeth/ToothNumberList';
import type { Details } from './describeTransaction';
import { useMoneyList } from './moneyList';

/** Wide spaces: close to a number it would be one of its zeros. */
const DOT = '\u2002·\u2002';

/** Else the other words give way to them. */
const FEW_TEETH = 3;

type Props = {
  details: Details;
  /** Stands after something else on its line. */
  isContinued?: boolean;
  className?: string;
};

/** What else there is to say about money, on one line. */
export function DetailsLine({
  details: { date, before = [], teeth = [], after = [] },
  isContinued = false,
  className = 'text-typography-500 text-xs',
}: Props) {
  const { searchTerm, numberingSystem } = useMoneyList();
  // Cut off before the teeth are.
  const textOf = (facts: readonly string[], isFirst: boolean) =>
    facts.length > 0 && (
      <SearchHighlightedText
        textComponent={SensitiveText}
        text={(isFirst ? '' : DOT) + facts.join(DOT)}
        searchTerm={searchTerm}
        numberOfLines={1}
        className={mergeClasses('min-w-0 shrink-[8]', className)}
      />
    );
  const isBeforeFirst = !date && !isContinued;
  const isTeethFirst = isBeforeFirst && before.length === 0;
  if (!date && before.length + teeth.length + after.length === 0) return null;
  return (
    // A long note takes no room from what it stands after.
    <View className={`${isContinued ? 'min-w-[25%] flex-1' : 'min-w-0 shrink'} flex-row items-center`}>
      {date && <Text className={mergeClasses('shrink-0', className)}>{date}</Text>}
      {textOf(before, isBeforeFirst)}
      {teeth.length > 0 && (
        <>
          {!isTeethFirst && <Text className={mergeClasses('shrink-0', className)}>{DOT}</Text>}
          <Icon as={ToothIcon} className="me-1 size-3.5 shrink-0 text-typography-500" />
          <ToothNumberListFor
            value={teeth}
            numberingSystem={numberingSystem}
            size="xs"
            hasTooltip={false}
            className={teeth.length > FEW_TEETH ? undefined : 'shrink-0'}
            textClassName={className}
            searchTerm={searchTerm}
          />
        </>
      )}
      {textOf(after, isTeethFirst && teeth.length === 0)}
    </View>
  );
}
