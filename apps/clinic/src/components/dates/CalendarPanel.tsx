import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import type { Weekday } from '#/library/locale/getWeekStartsOn';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useWeekStartsOn } from '#/library/locale/useWeekStartsOn';
import { noonOf, type PlainDate, Temporal } from '#/utils/plainDates';
import { Button, ButtonText } from '../Button';
import { IconButton } from '../IconButton';
import { useBackInLayer } from '../layers/backHandlers';
import { useIsTouch, useViewport } from '../viewport';
import { DaySelectView } from './DaySelectView';
import { type CalendarView, dateBeside, yearsBeside } from './dateBeside';
import type { RangeDraft } from './dateRange';
import { MonthSelectView } from './MonthSelectView';
import { YearSelectView } from './YearSelectView';

const WIDTH = 320;
const HEIGHT = 300;
const MARGIN = 32;

/** How wide a picker's content may be. */
export const usePickerWidth = () => Math.min(WIDTH, useViewport().width - MARGIN);

type Props = {
  value: PlainDate | null;
  onChange: (date: PlainDate) => void;
  initialViewValue?: PlainDate;
  isDateUnavailable?: (date: PlainDate) => boolean;
  /** By default the day with which the clinic's weeks begin. */
  weekStartsOn?: Weekday;
  rangeDraft?: RangeDraft;
};

/** A calendar to choose days in, month by month; a press on its title leads to the months and years. */
export function CalendarPanel({ value, initialViewValue, weekStartsOn, rangeDraft, ...days }: Props) {
  const { datePickerFormatters } = useLocale();
  const clinicWeek = useWeekStartsOn();
  const firstWeekday = weekStartsOn ?? clinicWeek;
  const chosen = value ?? rangeDraft?.start;
  /** The date that Tab leads to; its month is shown. */
  const [reached, setReached] = useState(() => chosen ?? initialViewValue ?? Temporal.Now.plainDateISO());
  const [followed, setFollowed] = useState(chosen);
  // A date that was chosen outside of the calendar, such as a typed one, is brought into view.
  if (chosen && !followed?.equals(chosen)) {
    setFollowed(chosen);
    setReached(chosen);
  }
  const [view, setView] = useState<CalendarView>('days');
  const [hoverDate, setHoverDate] = useState<PlainDate | null>(null);
  const width = usePickerWidth();

  useBackInLayer('calendar', view !== 'days', () => setView(view === 'years' ? 'months' : 'days'));

  const grid = useRef<View>(null);
  /** The focus is in the grid, and must move to the date that is reached next. */
  const movesFocus = useRef(false);
  const isTouch = useIsTouch();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the focus moves once the next date is drawn
  useEffect(() => {
    const element = grid.current as Partial<HTMLElement> | null;
    // The layer itself has the focus while its calendar is still being loaded.
    const isAwaited = !isTouch && element?.closest?.('[role="dialog"]:focus');
    if (movesFocus.current || isAwaited) element?.querySelector?.<HTMLElement>('[tabindex="0"]')?.focus();
    movesFocus.current = false;
  }, [reached, view]);
  const keyboard = {
    onKeyDown: (press: { key: string; shiftKey: boolean; preventDefault: () => void }) => {
      const next = dateBeside(reached, press, view, firstWeekday);
      if (!next) return;
      press.preventDefault();
      movesFocus.current = true;
      setReached(next);
    },
  };
  const goBackTo = (next: CalendarView, date: PlainDate) => {
    movesFocus.current = true;
    setReached(date);
    setView(next);
  };

  const turn = (key: 'PageUp' | 'PageDown') => setReached(dateBeside(reached, { key }, view, firstWeekday) ?? reached);
  const { yearFormatter, monthYearFormatter } = datePickerFormatters;
  const yearText = (year = reached.year) => yearFormatter.format(new Date(year, 0, 1, 12));
  const years = yearsBeside(reached.year);
  const titles = {
    days: monthYearFormatter.format(noonOf(reached)),
    months: yearText(),
    years: `${yearText(years[0])} – ${yearText(years.at(-1))}`,
  };

  return (
    <View className="items-center">
      <View className="flex-row items-center justify-between" style={{ width }}>
        <IconButton icon={ChevronRight} label="السابق" onPress={() => turn('PageUp')} />
        <Button variant="link" onPress={() => setView(view === 'days' ? 'months' : 'years')}>
          <ButtonText className="font-semibold">{titles[view]}</ButtonText>
        </Button>
        <IconButton icon={ChevronLeft} label="التالي" onPress={() => turn('PageDown')} />
      </View>
      <View ref={grid} style={{ minHeight: HEIGHT }} {...keyboard}>
        {view === 'days' && (
          <DaySelectView
            value={value}
            reached={reached}
            onReach={setReached}
            rangeDraft={rangeDraft}
            width={width}
            height={HEIGHT}
            hoverDate={hoverDate}
            onHoverDate={rangeDraft && setHoverDate}
            weekStartsOn={firstWeekday}
            {...days}
          />
        )}
        {view === 'months' && (
          <MonthSelectView
            value={reached}
            width={width}
            onChange={(month) => goBackTo('days', reached.with({ month }))}
          />
        )}
        {view === 'years' && (
          <YearSelectView
            value={reached.year}
            width={width}
            onChange={(year) => goBackTo('months', reached.with({ year }))}
          />
        )}
      </View>
    </View>
  );
}
