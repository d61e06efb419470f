import { useValue } from '@legendapp/state/react';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '../../../../test/openTestClinic';
import { contiguousDayAxis, spanForDateRange } from '../../../components/calendar/dayAxis';
import { WeekView } from '../../../components/calendar/WeekView';
import type { BuildQuery } from '../../../library/data/LiveQuery';
import { useLiveQuery } from '../../../library/data/liveQueries';
import { viewerMemberId$ } from '../../../library/permissions/viewerMember';
import type { CalendarItemSpan } from '../../../records/appointments/block/calendarItem';
import { movedItems$ } from './movedItems';
import { useCalendarHands } from './useCalendarHands';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  viewerMemberId$.set('me');
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 785, 600));
  Object.assign(Element.prototype, { scroll: () => {}, scrollIntoView: () => {} });
});
afterEach(async () => {
  await clinic.close();
  viewerMemberId$.set(null);
  vi.restoreAllMocks();
});

const axis = contiguousDayAxis(new Date(2026, 11, 19), 7);
const at = (hours: number, minutes = 0, day = 22) => new Date(2026, 11, day, hours, minutes);
const meta = {
  id: 'visit',
  starts_at: at(10).toISOString(),
  ends_at: at(11).toISOString(),
  assigned_organization_member_id: 'me',
};

const zoom = { cellHeight: 25, minCellHeight: 18, maxCellHeight: 120 };
const onPageChange = () => {};
const buildVisit: BuildQuery<{ starts_at: string | null; ends_at: string | null }> = (db) =>
  db.selectFrom('patient_appointments').select(['starts_at', 'ends_at']);
const Nothing = () => null;

function Grid() {
  const { data: [row] = [], refresh } = useLiveQuery(buildVisit);
  const stored = { startDate: new Date(row?.starts_at ?? 0), endDate: new Date(row?.ends_at ?? 0) };
  const { startDate, endDate } = useValue(movedItems$).visit ?? stored;
  const range = spanForDateRange(axis, startDate, endDate);
  const span = { id: 'visit', meta: { ...meta, ...row }, ...range } as CalendarItemSpan;
  return (
    <WeekView
      {...useCalendarHands({ axis, refresh, onPageChange })}
      direction="rtl"
      minutePrecision={15}
      page={{ axis, spans: [span] }}
      zoom={zoom}
      concreteTimeComponent={Nothing}
      blockLabel={() => 'زيارة'}
      horizontalHeaderHeight={0}
      verticalHeaderWidth={85}
    />
  );
}

const stored = async () => {
  const row = await clinic.db.selectFrom('patient_appointments').select(['starts_at', 'ends_at']).executeTakeFirst();
  return [row?.starts_at, row?.ends_at];
};

it('moves an appointment by the arrows as often as they are pressed, and makes it longer', async () => {
  await clinic.insert('patient_appointments', meta);
  const user = await clinic.show(<Grid />);
  await user.tab();
  await user.tab();
  expect(document.activeElement).toBe(screen.getByRole('slider', { name: 'نقل' }));
  // Faster than anything is stored.
  for (const key of ['ArrowDown', 'ArrowDown', 'ArrowLeft'])
    fireEvent.keyDown(document.activeElement as Element, { key });
  await waitFor(async () =>
    expect(await stored()).toEqual([at(10, 30, 23).toISOString(), at(11, 30, 23).toISOString()]),
  );
  await waitFor(() => expect(movedItems$.peek()).toEqual({}));
  screen.getByRole('slider', { name: 'وقت النهاية' }).focus();
  await user.keyboard('{ArrowDown}');
  await waitFor(async () =>
    expect(await stored()).toEqual([at(10, 30, 23).toISOString(), at(11, 45, 23).toISOString()]),
  );
});
