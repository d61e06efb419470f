import Trash from 'lucide-react-native/icons/trash-2';
import { useCallback, useMemo, useState } from 'react';
import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { timeTextOf } from '#/components/calendar/clockTexts';
import { contiguousDayAxis } from '#/components/calendar/dayAxis';
import { beginAt } from '#/components/calendar/dayTime';
import { WeekView } from '#/components/calendar/WeekView';
import type { BlockRules, CellProps, WeekViewProps } from '#/components/calendar/weekView.types';
import { useLocale } from '#/library/locale/LocaleProvider';
import { DAY_LABELS, DAY_ORDER, subjectPrefix } from '#/records/schedules/week/scheduleWeek';
import { formValuesToSpans, type PeriodSpan } from '#/records/schedules/week/weekSpans';
import { ClinicHours } from './ClinicHours';
import { ConcreteTime } from './ConcreteTime';
import { changeWeek } from './changeWeek';
import { DayHeaderLabel } from './DayHeaderLabel';
import { useSubjects } from './useSubjects';

/** Sizes in points. */
export const GRID_HEIGHT = 560;
const HEADER_HEIGHT = 36;
const HOURS_WIDTH = 64;
const CELL_HEIGHT = 10;
const MAX_CELL_HEIGHT = 60;

/** Early enough for every clinic's beginning of work. The grid first shows it with the half hour before. */
const OPENS_AT = [8, 0] as const;

/** Any week from Saturday on in which no clock is changed: only the names of its days are seen. */
const anyWeek = () => contiguousDayAxis(new Date(2000, 0, 15), DAY_ORDER.length);

const dayLabelAt = (column: number) => DAY_LABELS[DAY_ORDER[column] ?? 'saturday'];

const withinDay = (): BlockRules => ({ staysInDay: true });
const closed = (): BlockRules => ({ isReadOnly: true });
/** No space for creating a period beside another: overlapping ones are merged. */
const LANE_RULES = { createGutter: 0 };

type Meta = PeriodSpan['meta'];
type Props = { subjectIndex: number; canEdit: boolean };

/** The hours of the clinic or a member as blocks that are created, moved and resized. It stands within the form. */
export function ScheduleCalendarEditor({ subjectIndex, canEdit }: Props) {
  const form = useForm();
  const { clockFormatter } = useLocale();
  const [axis] = useState(anyWeek);
  const [cellHeight, setCellHeight] = useState(CELL_HEIGHT);
  const subject = useSubjects()[subjectIndex];
  const days = subject?.days;
  const page = useMemo(() => ({ axis, spans: days ? formValuesToSpans({ days }) : [] }), [axis, days]);

  const blockLabel = useCallback(
    ({ start, end }: PeriodSpan) =>
      `${dayLabelAt(start.day)}، ${timeTextOf(start, clockFormatter)} – ${timeTextOf(end, clockFormatter)}`,
    [clockFormatter],
  );
  const Header = useCallback(
    (props: CellProps) => <DayHeaderLabel {...props} subjectIndex={subjectIndex} />,
    [subjectIndex],
  );

  const change = (what: Parameters<typeof changeWeek>[1]) => {
    if (!days) return;
    const changed = changeWeek(days, what);
    // One change of the form, so that it is undone as one step.
    if (changed !== days) form.change(`${subjectPrefix(subjectIndex)}.days`, changed);
  };
  const editing: Partial<WeekViewProps<Meta>> = canEdit
    ? {
        blockRules: withinDay,
        onTimeMove: (id, start, span) => change({ id, spans: [beginAt(span, start)] }),
        onTimeResize: (id, span) => change({ id, spans: [span] }),
        onPendingCreationTimesChange: (spans) => change({ spans }),
        onBlockDelete: ({ id }) => change({ id }),
        blockActions: ({ id }) => [{ icon: Trash, label: 'حذف فترة الدوام', onPress: () => change({ id }) }],
      }
    : { blockRules: closed };

  return (
    <View style={{ height: GRID_HEIGHT }} className="shrink">
      <WeekView<Meta>
        {...editing}
        testID="org-schedule-calendar"
        direction="rtl"
        minutePrecision={15}
        page={page}
        selectsSeveralDays
        laneRules={LANE_RULES}
        zoom={{
          cellHeight,
          minCellHeight: CELL_HEIGHT,
          maxCellHeight: MAX_CELL_HEIGHT,
          onCellHeightChange: setCellHeight,
        }}
        initialScrollTime={OPENS_AT}
        concreteTimeComponent={ConcreteTime}
        blockLabel={blockLabel}
        backgroundComponent={subject?.memberId ? ClinicHours : undefined}
        headerRowCell={Header}
        horizontalHeaderHeight={HEADER_HEIGHT}
        verticalHeaderWidth={HOURS_WIDTH}
      />
    </View>
  );
}
