import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import type { Weekday } from '#/library/locale/getWeekStartsOn';
import { useLocale } from '#/library/locale/LocaleProvider';
import { noonOf, type PlainDate, Temporal } from '#/utils/plainDates';
import { Button, ButtonText } from '../Button';
import { IconButton } from '../IconButton';
import { useBackHandlerContext } from '../layers/backHandlers';
import { useViewport } from '../viewport';
import { DaySelectView } from './DaySelectView';
import type { RangeDraft } from './dateRange';
import { MonthSelectView } from './MonthSelectView';
import { pageOfYear, YEARS_PER_PAGE, YearSelectView } from './YearSelectView';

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
  weekStartsOn?: Weekday;
  rangeDraft?: RangeDraft;
};

/** A calendar to choose days in, month by month; a press on its title leads to the months and years. */
export function CalendarPanel({ value, initialViewValue, rangeDraft, ...days }: Props) {
  const { datePickerFormatters } = useLocale();
  const chosen = value ?? rangeDraft?.start;
  const [shown, setShown] = useState(() =>
    (chosen ?? initialViewValue ?? Temporal.Now.plainDateISO()).with({ day: 1 }),
  );
  const [followed, setFollowed] = useState(chosen);
  // What was chosen beside the calendar comes into sight.
  if (chosen && !followed?.equals(chosen)) {
    setFollowed(chosen);
    setShown(chosen.with({ day: 1 }));
  }
  const [view, setView] = useState<'days' | 'months' | 'years'>('days');
  const [page, setPage] = useState(pageOfYear(shown.year));
  const [hoverDate, setHoverDate] = useState<PlainDate | null>(null);
  const width = usePickerWidth();

  const { addListener } = useBackHandlerContext();
  useEffect(() => {
    if (view === 'days') return;
    return addListener({
      name: `calendar-${view}`,
      callback: () => {
        setView(view === 'years' ? 'months' : 'days');
        return true;
      },
    });
  }, [view, addListener]);

  const turn = (direction: 1 | -1) => {
    if (view === 'days') setShown(shown.add({ months: direction }));
    else if (view === 'months') setShown(shown.add({ years: direction }));
    else setPage(page + direction);
  };
  const { yearFormatter, monthYearFormatter } = datePickerFormatters;
  const yearText = (year: number) => yearFormatter.format(new Date(year, 0, 1, 12));
  const titles = {
    days: monthYearFormatter.format(noonOf(shown)),
    months: yearText(shown.year),
    years: `${yearText(page * YEARS_PER_PAGE)} – ${yearText((page + 1) * YEARS_PER_PAGE - 1)}`,
  };

  return (
    <View className="items-center">
      <View className="flex-row items-center justify-between" style={{ width }}>
        <IconButton icon={ChevronRight} label="السابق" onPress={() => turn(-1)} />
        <Button
          variant="link"
          onPress={() => {
            setPage(pageOfYear(shown.year));
            setView(view === 'days' ? 'months' : 'years');
          }}
        >
          <ButtonText className="font-semibold">{titles[view]}</ButtonText>
        </Button>
        <IconButton icon={ChevronLeft} label="التالي" onPress={() => turn(1)} />
      </View>
      <View style={{ minHeight: HEIGHT }}>
        {view === 'days' && (
          <DaySelectView
            value={value}
            rangeDraft={rangeDraft}
            year={shown.year}
            month={shown.month}
            width={width}
            height={HEIGHT}
            hoverDate={hoverDate}
            onHoverDate={rangeDraft && setHoverDate}
            {...days}
          />
        )}
        {view === 'months' && (
          <MonthSelectView
            year={shown.year}
            month={shown.month}
            width={width}
            onYearMonthChange={(year, month) => setShown(shown.with({ year, month }))}
            onNavigateBack={() => setView('days')}
          />
        )}
        {view === 'years' && (
          <YearSelectView
            value={shown.year}
            displayPageIndex={page}
            width={width}
            onChange={(year) => setShown(shown.with({ year }))}
            onNavigateBack={() => setView('months')}
          />
        )}
      </View>
    </View>
  );
}
