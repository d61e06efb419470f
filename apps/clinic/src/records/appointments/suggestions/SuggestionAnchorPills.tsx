import { useValue } from '@legendapp/state/react';
import { View } from 'react-native';
import { SingleQuickActionPills } from '#/components/pills/QuickActionPills';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useWeekStartsOn } from '#/library/locale/useWeekStartsOn';
import { anchorItems } from './anchorItems';
import { suggestionAnchorDay$, suggestionAnchorKey$ } from './suggestionState';

const CAPTION = 'ابدأ الاقتراح من';

/** Chooses the day from which times are suggested. */
export function SuggestionAnchorPills() {
  const anchorDay = useValue(suggestionAnchorDay$);
  const locale = useLocale();
  const weekStartsOn = useWeekStartsOn();
  return (
    <View>
      <Text className="text-typography-500 text-xs">{CAPTION}</Text>
      <SingleQuickActionPills
        ground="from-surface"
        size="xs"
        accessibilityLabel={CAPTION}
        testID="suggestion-anchor-pills"
        // When scrolled sideways, the pills reach to the edge of the form.
        wrapperClassName="-mx-4 w-auto"
        className="px-4"
        pills={anchorItems({ anchorDay, now: new Date(), weekStartsOn, locale })}
        selectedValue={useValue(suggestionAnchorKey$)}
        // There is always a day from which suggestions start.
        onSelectionChange={(key) => key !== undefined && suggestionAnchorKey$.set(String(key))}
      />
    </View>
  );
}
