/*
 * Shows the contacts in up to three parts, of which one is visible at a time, narrowed by a
 * search. The chosen part and the typed text are the only state; the rows follow from them as a
 * list of indexes, not of contacts. For the first two parts these indexes are also positions in
 * the form's ticks, so that TickFound and the cards can change the right ones however the list is
 * filtered.
 */
import type { LegendListRef } from '@legendapp/list/react-native';
import { useCallback, useDeferredValue, useMemo, useRef, useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { useInitialFocus } from '#/components/layers/initialFocus';
import { useResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { LegendList } from '#/components/lists/LegendList';
import { QuickActionPillSegmentedToggle } from '#/components/pills/QuickActionPillSegmentedToggle';
import { rowKeys } from '#/components/pills/rowKeys';
import { SearchField } from '#/components/SearchField';
import { Text } from '#/components/Text';
import { useIsTouch } from '#/components/viewport';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { ContactBatch, Duplicate, ImportedContact } from '../ImportedContact';
import { ContactCard } from './ContactCard';
import { matchesSearch } from './matchesSearch';
import { TickFound } from './TickFound';

const HIGHEST_DIALOG = 600;
const CONTROLS_HEIGHT = 150;
const ESTIMATED_CARD_HEIGHT = 124;

const PART_NAMES = { valid: 'للاستيراد', duplicate: 'مكرّرة', invalid: 'ناقصة' };
type Part = 'valid' | 'duplicate' | 'invalid';
type Props = ContactBatch & { duplicates: ReadonlyMap<string, Duplicate> };

/**
 * Thousands of contacts to choose from. Those who are there already stand apart, so that nobody ticks them together with
 * all others; and so do those that can't be imported.
 */
export function ImportContent({ contacts, invalidContacts, duplicates }: Props) {
  // The duplicates are a subset of the contacts, so 10 contacts with 2 duplicates leave 8 to
  // import. The difference is right only while every id in the map belongs to one of these
  // contacts.
  const counts: Record<Part, number> = {
    valid: contacts.length - duplicates.size,
    duplicate: duplicates.size,
    invalid: invalidContacts.length,
  };
  // The first part stays even when it is empty, so there is always one to show; the toggle appears
  // only when another one joins it.
  const parts = (['valid', 'duplicate', 'invalid'] as const).filter((name) => name === 'valid' || counts[name] > 0);
  // Opens the first part that holds anybody: with counts of 0, 3 and 1 that is the duplicates.
  // This decides only the first render; later the toggle does.
  const [part, setPart] = useState<Part>(parts.find((name) => counts[name] > 0) ?? 'valid');
  // Valid contacts and duplicates come from the same unsplit array. Splitting it here would shift
  // the indexes away from the ticks.
  const shown = part === 'invalid' ? invalidContacts : contacts;
  const [typed, setTyped] = useState('');
  // The field shows each letter at once, while filtering and redrawing the rows may lag behind on
  // a long list.
  const searchTerm = useDeferredValue(typed);
  /** The indexes of the contacts that the search finds. */
  const found = useMemo(
    () =>
      [...shown.keys()].filter((index) => {
        const contact = shown[index] as ImportedContact;
        // The invalid part takes the same path as the valid one: it wants contacts that are not in
        // the duplicates.
        return duplicates.has(contact.id) === (part === 'duplicate') && matchesSearch(contact, searchTerm);
      }),
    [shown, duplicates, part, searchTerm],
  );
  const list = useRef<LegendListRef>(null);
  const search = (text: string) => {
    setTyped(text);
    // A new search starts at the top, as the old offset may lie beyond the shorter results. There
    // is no list to scroll while nothing is found.
    void list.current?.scrollToOffset({ offset: 0, animated: false });
  };

  // Its identity changes with the search term and the part, and it is also given to the list as
  // extraData, so that rows with an unchanged index are drawn again. Invalid contacts get no
  // index, as they have no place in the ticks.
  const renderItem = useCallback(
    ({ item: index }: { item: number }) => {
      const contact = shown[index] as ImportedContact;
      return (
        <View className="px-4 pb-2">
          <ContactCard
            contact={contact}
            searchTerm={searchTerm}
            duplicate={duplicates.get(contact.id)}
            index={part === 'invalid' ? undefined : index}
          />
        </View>
      );
    },
    [shown, searchTerm, duplicates, part],
  );

  const { numberFormatter } = useLocale();
  const { height } = useWindowDimensions();
  const [presentation] = useResponsiveLayer();
  // In a window 700 high a modal gets at most 525, in one 1000 high 600. Other presentations may
  // fill the window.
  const highest = presentation === 'modal' ? Math.min(HIGHEST_DIALOG, height * 0.75) : height;
  // Counts the longer of the two arrays, so switching parts keeps the height too. Two contacts and
  // one invalid one want 150 + 2 * 124 = 398.
  const wanted = CONTROLS_HEIGHT + Math.max(contacts.length, invalidContacts.length) * ESTIMATED_CARD_HEIGHT;
  const isTouch = useIsTouch();
  const initialFocus = useInitialFocus();
  return (
    // The height doesn't depend on the results: the search field must not move while somebody types.
    <View className="min-h-0 shrink grow" style={{ height: Math.min(wanted, highest) }} {...rowKeys}>
      <View className="gap-2 px-4 pb-2">
        <View className="flex-row">
          <SearchField
            // Not focused on touch screens, where the keyboard would cover the contacts.
            ref={isTouch ? undefined : initialFocus}
            value={typed}
            onChangeText={search}
            label="بحث في جهات الاتصال"
            testID="import-contacts-search"
          />
        </View>
        {parts.length > 1 && (
          <QuickActionPillSegmentedToggle
            isWide
            size="sm"
            accessibilityLabel="جهات الاتصال المعروضة"
            options={parts.map((name) => ({
              value: name,
              label: `${PART_NAMES[name]} (${numberFormatter.format(counts[name])})`,
            }))}
            value={part}
            onChange={setPart}
            testID="import-contacts"
          />
        )}
        {part !== 'invalid' && <TickFound found={found} isSearched={searchTerm.trim() !== ''} />}
      </View>
      <View role="group" aria-label="جهات الاتصال" className="h-0 grow">
        {found.length > 0 ? (
          <LegendList
            key={part}
            ref={list}
            data={found}
            extraData={renderItem}
            keyExtractor={(index) => shown[index]?.id ?? String(index)}
            renderItem={renderItem}
            estimatedItemSize={ESTIMATED_CARD_HEIGHT}
            keyboardShouldPersistTaps="handled"
          />
        ) : (
          <Text role="status" className="p-4 text-center text-sm text-typography-500">
            {searchTerm ? 'لا نتائج مطابقة' : 'لا توجد جهات اتصال يمكن استيرادها'}
          </Text>
        )}
      </View>
    </View>
  );
}
