import { useValue } from '@legendapp/state/react';
import Check from 'lucide-react-native/icons/check';
import Sparkles from 'lucide-react-native/icons/sparkles';
import { useState } from 'react';
import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { Button, ButtonText } from '../../../components/Button';
import { useFormValue } from '../../../components/forms/fieldKit/useFormValue';
import { Icon } from '../../../components/Icon';
import { quickActionPillTriggerClassName } from '../../../components/pills/pillLook';
import { radioKeys, radioTabIndex } from '../../../components/radioKeys';
import { Text } from '../../../components/Text';
import { useLocale } from '../../../library/locale/LocaleProvider';
import type { PlainDate, PlainTime } from '../../../utils/plainDates';
import { startPartsToISO } from '../form/appointmentValues';
import type { SlotSuggestion, SuggestionMode } from '../scheduling/schedulingContext';
import { chooseStart } from './chooseStart';
import { startText } from './startText';
import { startSuggestions$ } from './suggestionState';

const MOST_CHIPS = 6;
const COLUMNS = 3;
const captions: Record<SuggestionMode, string> = {
  times: 'أوقات مقترحة',
  dates: 'تواريخ مقترحة',
  datetimes: 'مواعيد مقترحة',
};

/** The start that the form holds, in epoch milliseconds. */
const useChosenStart = () => {
  const date = useFormValue<PlainDate>('starts_at_date') ?? null;
  const time = useFormValue<PlainTime>('starts_at_time') ?? null;
  const start = startPartsToISO(date, time);
  return start && Date.parse(start);
};

const scoreOf = ({ score = 0 }: SlotSuggestion) => score;

/** The free times on offer; a press writes one into the form. */
export function StartSuggestionChips() {
  const { suggestions, mode } = useValue(startSuggestions$);
  const form = useForm();
  const locale = useLocale();
  const chosen = useChosenStart();
  const [currentYear] = useState(() => new Date().getFullYear());
  const offered = suggestions.slice(0, MOST_CHIPS);
  if (offered.length === 0) {
    return (
      <Text role="status" className="text-typography-500 text-xs">
        لا اقتراحات متوفّرة.
      </Text>
    );
  }
  const highest = Math.max(...offered.map(scoreOf));
  const best = offered.find((suggestion) => scoreOf(suggestion) === highest);
  const hasChoice = offered.some(({ start }) => start === chosen);
  const chips = offered.map((suggestion) => {
    const { start } = suggestion;
    const text = startText(locale, { start, mode, currentYear });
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
        className={`flex-1 basis-0 px-1 ${quickActionPillTriggerClassName(isChosen)}`}
        onPress={() => chooseStart(form, start, mode)}
      >
        {(isChosen || isBest) && (
          <Icon as={isChosen ? Check : Sparkles} className="absolute start-1.5 top-2 size-3.5 text-primary-600" />
        )}
        {/* Each part has a line of its own: a name is not torn from its number. */}
        <ButtonText className="text-xs">{text.replaceAll(' ', '\u00a0').replaceAll('،\u00a0', '\n')}</ButtonText>
      </Button>
    );
  });
  return (
    <View testID="start-suggestion-chips" className="gap-2">
      <Text testID={`start-suggestions-${mode}`} className="text-typography-500 text-xs">
        {captions[mode]}
      </Text>
      {/* The arrows only lead from one to the next: whatever is chosen brings other suggestions. */}
      <View role="radiogroup" aria-label={captions[mode]} className="gap-2" {...radioKeys({ isChosenAtOnce: false })}>
        {[0, COLUMNS].map((first) => (
          <View key={first} className="flex-row gap-2">
            {chips.slice(first, first + COLUMNS)}
          </View>
        ))}
      </View>
    </View>
  );
}
