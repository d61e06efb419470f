import { render } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LocaleProvider } from '../../library/locale/LocaleProvider';
import { contiguousDayAxis } from './dayAxis';
import type { DayTimeSpan } from './dayTime';
import { WeekView } from './WeekView';
import type { CalendarPage, ConcreteTimeProps, WeekViewProps } from './weekView.types';

const SATURDAY = new Date(2026, 11, 19);
const zoom = { cellHeight: 25, minCellHeight: 18, maxCellHeight: 120 };
const scrollTo = vi.fn();
const drawn: string[] = [];

const Block = ({ timeSpan: { id, start } }: ConcreteTimeProps) => {
  drawn.push(`${id} ${start.hours}`);
  return null;
};
const item = (id: string, day: number, hours: number): DayTimeSpan => ({
  id,
  start: { day, hours, minutes: 0 },
  end: { day, hours: hours + 1, minutes: 0 },
});
const pageFrom = (origin: Date, ...spans: DayTimeSpan[]): CalendarPage => ({
  axis: contiguousDayAxis(origin, 2),
  spans,
});
const labelOf = ({ id }: DayTimeSpan) => `item ${id}`;

const view = (props: Partial<WeekViewProps> = {}) => (
  <LocaleProvider locale="ar-SY">
    <WeekView
      direction="rtl"
      minutePrecision={15}
      page={pageFrom(SATURDAY, item('first', 0, 9), item('second', 1, 9))}
      zoom={zoom}
      concreteTimeComponent={Block}
      blockLabel={labelOf}
      horizontalHeaderHeight={0}
      verticalHeaderWidth={85}
      {...props}
    />
  </LocaleProvider>
);

beforeEach(() => {
  drawn.length = 0;
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 485, 600));
  Element.prototype.scroll = scrollTo;
});
afterEach(() => vi.restoreAllMocks());

it('draws anew only the items that changed', () => {
  const page = pageFrom(SATURDAY, item('first', 0, 9), item('second', 0, 11), item('third', 1, 9));
  const { rerender } = render(view({ page }));
  expect(drawn).toHaveLength(3);
  drawn.length = 0;
  rerender(
    view({ page: { ...page, spans: page.spans.map((span) => (span.id === 'second' ? item('second', 0, 12) : span)) } }),
  );
  expect(drawn).toEqual(['second 12']);
});
