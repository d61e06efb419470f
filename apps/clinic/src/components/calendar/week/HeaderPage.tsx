/*
 * Renders up to two rows for one page, each with a cell for every date of its axis; a row without
 * a component is left out. `PageContext` surrounds both, so the cells get just column and width as
 * props and can read days and spans from context.
 */
import { memo } from 'react';
import { View } from 'react-native';
import type { CalendarPage, WeekViewProps } from '../weekView.types';
import { PageContext } from './PageContext';

type Props = CalendarPage & {
  cellWidth: number;
  HeaderCell: WeekViewProps['headerRowCell'];
  AllDayCell: WeekViewProps['allDayRowCell'];
};

/** What stands above the days of a page: their names, and what lasts all day. */
export const HeaderPage = memo(({ axis, spans, cellWidth, HeaderCell, AllDayCell }: Props) => (
  <PageContext axis={axis} spans={spans}>
    {[HeaderCell, AllDayCell].map(
      (Cell) =>
        Cell && (
          <View key={Cell === HeaderCell ? 'days' : 'all-day'} className="flex-row">
            {axis.dates.map((date, column) => (
              <Cell key={date.getTime()} column={column} cellWidth={cellWidth} />
            ))}
          </View>
        ),
    )}
  </PageContext>
));
