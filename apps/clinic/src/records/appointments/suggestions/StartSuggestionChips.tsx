/*
 * Shows up to six suggested starts as radio chips in two rows and writes the pressed one into the
 * surrounding form through `chooseStart`. The suggestions come from the shared
 * `startSuggestions$`, which `SuggestStartTimes` fills. Which chip is checked isn't stored: it
 * follows from the date and time in the form, so the mark also goes away when these are edited
 * elsewhere. The mode decides the caption, the text of the chips and the height of empty places.
 */
import { useValue } from '@legendapp/state/react';
import Check from 'lucide-react-native/icons/check';
import Sparkles from 'lucide-react-native/icons/sparkles';
import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { Icon } from '#/components/Icon';
import { quickActionPillTriggerClassName } from '#/components/pills/pillLook';
import { radioKeys, radioTabIndex } from '#/components/radioKeys';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import type { PlainDate, PlainTime } from '#/utils/plainDates';
import { type AppointmentFormValues, startPartsToISO } from '../form/appointmentValues';
import type { SlotSuggestion, SuggestionMode } from '../scheduling/schedulingContext';
import { chooseStart } from './chooseStart';
import { startText } from './startText';
import { areBookingsArriving$, startSuggestions$ } from './suggestionState';

/**
 * The numbers are places in `offered`. `MOST_CHIPS` is counted from them, so a third row would
 * also raise the limit to nine.
 */
const ROWS = [
  [0, 1, 2],
  [3, 4, 5],
];
const MOST_CHIPS = ROWS.flat().length;
/** Where a chip's text is broken: what follows the day gets its own line, so that an icon fits beside the text. */
const DAY_END = / (?=\p{Nd}{4})|، /u;
const BOOKINGS_ARRIVING = 'نُحضّر بيانات المواعيد. تظهر الأوقات المتاحة حين تكتمل.';
const CELL = 'flex-1 basis-0 gap-1 px-1';

/**
 * `lines` is what an empty place reserves. Only `datetimes` needs two, as its text holds day and
 * time and is broken between them.
 */
const looks: Record<SuggestionMode, { caption: string; lines: number }> = {
  times: { caption: 'أوقات مقترحة', lines: 1 },
  dates: { caption: 'تواريخ مقترحة', lines: 1 },
  datetimes: { caption: 'مواعيد مقترحة', lines: 2 },
};

/** The start that the form holds, in epoch milliseconds. */
const useChosenStart = () => {
  const date = useFormValue<PlainDate>('starts_at_date') ?? null;
  const time = useFormValue<PlainTime>('starts_at_time') ?? null;
  const start = startPartsToISO(date, time);
  // Suggestions hold their start as a number, so the ISO text has to be parsed before `===` can
  // match. An empty result is passed on unparsed and equals no start, which leaves all chips
  // unchecked.
  return start && Date.parse(start);
};

/**
 * A missing score counts as 0. As `undefined` it would turn `Math.max` into NaN, and no chip would
 * be the best.
 */
const scoreOf = ({ score = 0 }: SlotSuggestion) => score;

/** The free times on offer; a press writes one into the form. */
export function StartSuggestionChips() {
  const { suggestions, mode, isReady } = useValue(startSuggestions$);
  const areBookingsArriving = useValue(areBookingsArriving$);
  const form = useForm<AppointmentFormValues>();
  const locale = useLocale();
  const chosen = useChosenStart();
  const offered = suggestions.slice(0, MOST_CHIPS);
  // Only the chips on show compete. Among equals `find` takes the first: scores of 0, 9, 0 mark
  // the second chip, 0, 0, 0 the first. An empty list gives -Infinity and no best chip.
  const highest = Math.max(...offered.map(scoreOf));
  const best = offered.find((suggestion) => scoreOf(suggestion) === highest);
  // False also while chips are on show, for example when the form holds a time that isn't among
  // them.
  const hasChoice = offered.some(({ start }) => start === chosen);

  const drawChip = (suggestion: SlotSuggestion) => {
    const { start } = suggestion;
    // The whole text serves as the label, while the visible one is broken at the first match of
    // `DAY_END` only, as the pattern has no `g` flag: with a year in the text, the break comes
    // before the year, and the comma after it stays.
    const text = startText(locale, { start, mode });
    const isChosen = start === chosen;
    const isBest = suggestion === best;
    return (
      <Button
        key={start}
        size="sm"
        variant="outline"
        role="radio"
        aria-checked={isChosen}
        aria-label={isBest ? `${text} (الأنسب)` : text}
        tabIndex={radioTabIndex(isChosen, suggestion === offered[0], hasChoice)}
        testID={`start-suggestion-${start}`}
        className={mergeClasses(CELL, quickActionPillTriggerClassName(isChosen))}
        onPress={() => chooseStart(form, start, mode)}
      >
        {(isChosen || isBest) && (
          <Icon as={isChosen ? Check : Sparkles} className="size-3.5 shrink-0 text-primary-600" />
        )}
        <ButtonText className="text-xs">{text.replace(DAY_END, '\n')}</ButtonText>
      </Button>
    );
  };

  return (
    <View testID="start-suggestion-chips" className="gap-2">
      {offered.length > 0 ? (
        <Text testID={`start-suggestions-${mode}`} className="text-typography-500 text-xs">
          {looks[mode].caption}
        </Text>
      ) : (
        <Text role="status" className="text-typography-500 text-xs">
          {isReady ? 'لا اقتراحات متوفّرة.' : areBookingsArriving ? BOOKINGS_ARRIVING : ' '}
        </Text>
      )}
      {/* The arrows only lead from one to the next: a choice is made by pressing. */}
      <View
        role="radiogroup"
        aria-label={looks[mode].caption}
        className="gap-2"
        {...radioKeys({ isChosenAtOnce: false })}
      >
        {ROWS.map((row) => (
          <View key={row[0]} className="flex-row gap-2">
            {row.map((place) => {
              // With four suggestions, places 4 and 5 are undefined. Their `EmptyPlace` shares
              // `CELL` with the chips, so the remaining chip keeps a third of the row.
              const suggestion = offered[place];
              return suggestion ? drawChip(suggestion) : <EmptyPlace key={place} lines={looks[mode].lines} />;
            })}
          </View>
        ))}
      </View>
    </View>
  );
}

/** As high as a chip: what stands below doesn't move when there are fewer. */
const EmptyPlace = ({ lines }: { lines: number }) => (
  <View aria-hidden className={mergeClasses('min-h-9 border border-transparent py-1', CELL)}>
    <Text className="text-xs">{Array(lines).fill('\u00a0').join('\n')}</Text>
  </View>
);
