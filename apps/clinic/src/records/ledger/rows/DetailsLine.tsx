/*
 * Lays out the secondary details of a transaction in a fixed order: date, texts before the teeth,
 * teeth, texts after them, notes. `WholeParts` receives these as separate parts, except that a few
 * teeth may be taken out and placed ahead of it so that they don't shrink. Search term, numbering
 * system and column layout come from `useMoneyList`.
 */
import { View } from 'react-native';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { Icon } from '#/components/Icon';
import { DOT, WholeParts } from '#/components/lists/WholeParts';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { ToothIcon } from '#/records/teeth/ToothIcon';
import { ToothNumberListFor } from '#/records/teeth/ToothNumberList';
import { mergeClasses } from '#/utils/mergeClasses';
import type { Details } from './describeTransaction';
import { useMoneyList } from './moneyList';

/** More teeth would leave no room for the name of their service. */
const FEW_TEETH = 3;

type Props = {
  /**
   * Each part may be absent; lists default to empty, so the code below needs no checks for
   * undefined.
   */
  details: Details;
  /** Whether other text precedes it on the line. */
  isContinued?: boolean;
  className?: string;
};

/** The secondary details of a transaction, on one line. */
export function DetailsLine({
  details: { date, before = [], teeth = [], after = [], notes = [] },
  isContinued = false,
  className = 'text-typography-500 text-xs',
}: Props) {
  const { searchTerm, numberingSystem, hasColumns } = useMoneyList();
  // The text doubles as the key, since these elements are rendered from arrays.
  const textOf = (text: string) => (
    <SearchHighlightedText
      key={text}
      textComponent={SensitiveText}
      text={text}
      searchTerm={searchTerm}
      numberOfLines={1}
      className={mergeClasses('min-w-0 shrink', className)}
    />
  );
  // False without teeth, so that neither place below renders an icon with nothing beside it.
  const teethPart = teeth.length > 0 && (
    <View key="teeth" className="min-w-0 shrink flex-row items-center gap-1">
      <Icon as={ToothIcon} className="size-3.5 shrink-0 text-typography-500" />
      <ToothNumberListFor
        value={teeth}
        numberingSystem={numberingSystem}
        size="xs"
        hasTooltip={false}
        textClassName={className}
        searchTerm={searchTerm}
      />
    </View>
  );
  // Few teeth always stay visible, directly after the name of their service, which is truncated instead.
  const isPinned = isContinued && before.length === 0 && teeth.length <= FEW_TEETH;
  // Teeth appear in exactly one of two places. After a heading, with nothing before them, 2 teeth
  // are pinned and bring their own dot, as they stand outside `WholeParts`; 4 teeth go inside it
  // and may shrink. Notes come last, so the last part may be shortened only if there are notes,
  // and only in the column layout.
  return (
    <>
      {isPinned && teethPart && (
        <View className="shrink-0 flex-row items-center">
          <Text className={className}>{DOT}</Text>
          {teethPart}
        </View>
      )}
      <WholeParts
        isContinued={isContinued}
        canShortenLast={hasColumns && notes.length > 0}
        className={isContinued ? 'min-w-0 flex-1' : hasColumns ? 'flex-1' : undefined}
        textClassName={className}
      >
        {date}
        {before.map(textOf)}
        {!isPinned && teethPart}
        {after.map(textOf)}
        {notes.map(textOf)}
      </WholeParts>
    </>
  );
}
