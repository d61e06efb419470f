/*
 * Holds the typed text, passes it to useCalendarSearch and shows the rows it finds as one list of
 * headings and results. Anything found stays listed while more is loading or after an error; the
 * empty states appear only if nothing has been searched or there are no rows. A result is chosen
 * by pressing it or by Enter in the field, which takes the first one. Both ways end in the same
 * onSelect.
 */
import type { LegendListRef } from '@legendapp/list/react-native';
import CalendarSearch from 'lucide-react-native/icons/calendar-search';
import { useCallback, useMemo, useRef, useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import type { FocusRef } from '#/components/layers/Modal.types';
import { useResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { LegendList } from '#/components/lists/LegendList';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { resultKeys } from '#/components/pills/rowKeys';
import { SearchField } from '#/components/SearchField';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import { AppointmentSearchResultRow } from './AppointmentSearchResultRow';
import type { CalendarSearchRow } from './CalendarSearchRow';
import { type SearchListItem, searchListItems } from './searchListItems';
import { useCalendarSearch } from './useCalendarSearch';

/**
 * The most a dialog takes; in low windows it is three quarters of the height. A window of 700
 * gives 525, while one of 900 would give 675 and is held at 600.
 */
const DIALOG_HEIGHT = 600;
const ESTIMATED_ROW_HEIGHT = 96;

type Props = { focusRef: FocusRef; onSelect: (row: CalendarSearchRow) => void };

/** The search field and its results. */
export function AppointmentSearchPanel({ focusRef, onSelect }: Props) {
  const [typed, setTyped] = useState('');
  // What remains in state, such as isSynced and error, is only passed on to the empty states.
  const { rows, isSearched, isLoading, loadMore, retry, ...state } = useCalendarSearch(typed);
  // The current time is read only when the rows change, so an open list keeps its groups until
  // then, even past midnight.
  const items = useMemo(() => searchListItems(rows, new Date()), [rows]);
  const { height } = useWindowDimensions();
  const [presentation] = useResponsiveLayer();

  // Depends on the typed text, which each result receives as its search term. The list also gets
  // this function as extraData, so that results whose data stayed the same are drawn again when
  // the text changes.
  const renderItem = useCallback(
    ({ item }: { item: SearchListItem }) =>
      item.kind === 'header' ? (
        <GroupHeading item={item} />
      ) : (
        <AppointmentSearchResultRow row={item.row} searchTerm={typed} onPress={onSelect} />
      ),
    [typed, onSelect],
  );
  const list = useRef<LegendListRef>(null);
  // Every change of the text returns the list to its top, since the position belonged to the
  // earlier results. There may be no list yet, as before the first search.
  const search = (text: string) => {
    setTyped(text);
    void list.current?.scrollToOffset({ offset: 0, animated: false });
  };

  // The list can begin with a heading, which can't be chosen, so the first result is looked for by
  // its kind.
  const first = items.find((item) => item.kind === 'result');
  const chooseFirst = {
    // In the capture phase, since the text field stops the propagation of keys.
    onKeyDownCapture: ({ key, target }: { key: string; target: unknown }) => {
      // Enter on the button beside the field empties that.
      const isInField = (target as HTMLElement).tagName === 'INPUT';
      // Enter does nothing while loading, when the listed rows may still be those of the previous
      // text, nor when there is no result.
      if (key === 'Enter' && isInField && !isLoading && first) onSelect(first.row);
    },
  };
  return (
    <View
      // A dialog keeps the same height for few and many results; a sheet has a height of its own.
      className="h-0 grow"
      style={presentation === 'modal' && { height: Math.min(DIALOG_HEIGHT, height * 0.75) }}
      {...resultKeys}
    >
      <View className="flex-row px-4 pb-2" {...chooseFirst}>
        <SearchField
          ref={focusRef}
          value={typed}
          onChangeText={search}
          label="بحث"
          testID="appointments-search-input"
        />
      </View>
      <View role="group" aria-label="النتائج" className="h-0 grow">
        {isSearched && items.length > 0 ? (
          <LegendList
            ref={list}
            data={items}
            extraData={renderItem}
            keyExtractor={({ key }) => key}
            getItemType={({ kind }) => kind}
            renderItem={renderItem}
            estimatedItemSize={ESTIMATED_ROW_HEIGHT}
            onEndReached={loadMore}
            onEndReachedThreshold={1}
            keyboardShouldPersistTaps="handled"
          />
        ) : (
          <View role="status" className="grow items-center justify-center px-6 pb-8">
            <NoResults {...state} isSearched={isSearched} isLoading={isLoading} onRetry={() => void retry()} />
          </View>
        )}
      </View>
    </View>
  );
}

/**
 * Headings have keys with the prefix "header:", which keeps them apart from results in the list;
 * the test ID uses only the rest.
 */
const GroupHeading = ({ item: { key, label } }: { item: Extract<SearchListItem, { kind: 'header' }> }) => (
  <Text
    role="heading"
    className="px-4 pt-3 pb-1 font-semibold text-typography-700 text-xs"
    testID={`appointments-search-${key.replace('header:', '')}-heading`}
  >
    {label}
  </Text>
);

type NoResultsProps = Pick<ReturnType<typeof useCalendarSearch>, 'isSearched' | 'isSynced' | 'isLoading' | 'error'> & {
  onRetry: () => void;
};

const searchIcon = stateIcon(CalendarSearch);

/**
 * Chooses what to say in place of a list. The order of the cases matters: an error comes before
 * loading, and "no matches" is said only once each other explanation has been ruled out.
 */
function NoResults({ isSearched, isSynced, isLoading, error, onRetry }: NoResultsProps) {
  if (!isSearched) {
    return (
      <NonIdealState
        variant="compact"
        icon={searchIcon}
        title="عمّ تبحث؟"
        subtitle="يكفي اسم المريض أو الطبيب أو الكرسي أو الخدمة، أو كلمة من الملاحظات."
      />
    );
  }
  // The subtitle reassures the user that the data is still on the device, and the button repeats
  // the search.
  if (error) {
    return (
      <NonIdealState
        variant="compact"
        icon={searchIcon}
        title="تعذّر البحث"
        subtitle="بياناتك محفوظة على هذا الجهاز."
        action={{ label: 'إعادة المحاولة', onPress: onRetry }}
      />
    );
  }
  // Reached only without rows to show, so a spinner never replaces results that are already
  // listed.
  if (isLoading) return <Spinner />;
  // Until the first sync is done, an empty result may only mean that the matching items have not
  // arrived yet.
  if (!isSynced) return <FirstSyncState variant="compact" name="المواعيد" />;
  return (
    <NonIdealState variant="compact" icon={searchIcon} title="لا نتائج مطابقة" subtitle="يمكن البحث بكلمات مختلفة." />
  );
}
