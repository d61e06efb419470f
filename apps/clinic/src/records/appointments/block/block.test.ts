import { expect, it } from 'vitest';
import { createLocaleFormatters } from '../../../library/locale/createLocaleFormatters';
import { type BlockDensity, blockDensity, showsCornerDecorations } from './blockDensity';
import { blockLabelOf } from './blockLabelOf';
import { BLOCK_STEPS, roomOfBlock } from './blockRoom';
import { shortTextOf } from './blockTexts';
import {
  type BlockedItemMeta,
  type CalendarItemMeta,
  calendarItemKey,
  type LocalEventItemMeta,
  type RemoteEventItemMeta,
  type TaskItemMeta,
} from './calendarItem';
import { BLACK, mixRgb, WHITE } from './mixRgb';

it.each<[number, number, BlockDensity]>([
  [59, 100, 'line'],
  [60, 100, 'full'],
  [30, 17.9, 'tiny'],
  [60, 7.9, 'bar'],
  [60, 8, 'tiny'],
  [60, 18, 'line'],
  [60, 39.9, 'line'],
  [60, 40, 'full'],
  [90, 20, 'line'],
  [120, 6, 'bar'],
])('of %s minutes and %s points a block is "%s"', (minutes, drawnHeight, density) => {
  expect(blockDensity(minutes, drawnHeight)).toBe(density);
});

it.each<[BlockDensity, number, boolean]>([
  ['full', 0, true],
  ['line', 27, false],
  ['line', 28, true],
  ['tiny', 100, false],
])('a block that is "%s" and %s high has a decorated corner: %s', (density, height, isDecorated) => {
  expect(showsCornerDecorations(density, height)).toBe(isDecorated);
});

it('shows the same between two steps of its size', () => {
  const roomAt = (drawnHeight: number, drawnWidth: number) =>
    roomOfBlock({ minutes: 90, drawnHeight, drawnWidth, hasNeighbours: false });
  const stepBelow = (steps: readonly number[], size: number) => steps.findLast((step) => step <= size) ?? 0;
  for (let height = 0; height < 120; height++) {
    for (let width = 20; width < 200; width += 3) {
      const { heights, widths } = BLOCK_STEPS;
      expect(roomAt(height, width)).toEqual(roomAt(stepBelow(heights, height), stepBelow(widths, width)));
    }
  }
});

it('mixes colours as the accessible ones are written, half a step rounded up', () => {
  expect(mixRgb('rgb(100, 100,100)', WHITE, 0.5)).toBe('rgb(178, 178, 178)');
  expect(mixRgb('rgb(200, 100, 0)', BLACK, 0.1)).toBe('rgb(180, 90, 0)');
  expect(mixRgb('#2f7680', BLACK, 0.5)).toBe('#2f7680');
});

const task = { type: 'task', id: 'call', description: 'اتصال', completed_at: '2026-12-22T08:00:00Z' } as TaskItemMeta;
const leave = {
  type: 'member-blocked',
  id: 'leave',
  assigned_organization_member_id: 'rana',
  assignee_name: 'رنا',
  reason: 'إجازة',
} as BlockedItemMeta;
const remote = { type: 'calendar-event-remote', id: 'fair', title: null } as RemoteEventItemMeta;
const local = { type: 'calendar-event-local', title: 'معرض' } as LocalEventItemMeta;
const hybrid: CalendarItemMeta = { type: 'calendar-event-hybrid', color: null, remote, local };

it.each<[CalendarItemMeta, string | null, string]>([
  [{}, null, 'موعد'],
  [{ id: 'visit', patient_profile: {} }, 'visit', 'مريض لا تملك صلاحية عرضه'],
  [task, 'task-call', 'اتصال'],
  [leave, 'blocked-leave', 'رنا: إجازة'],
  [{ ...leave, assigned_organization_member_id: null }, 'blocked-leave', 'العيادة مغلقة'],
  [{ ...leave, assignee_name: null, reason: null }, 'blocked-leave', 'فترة بلا مواعيد'],
  [remote, 'remote-fair', 'حدث خارجي'],
  [local, null, 'معرض'],
  [hybrid, 'remote-fair', 'معرض'],
  [{ ...hybrid, remote: { ...remote, id: null } }, null, 'معرض'],
])('finds %o again by %s and calls it "%s"', (meta, key, name) => {
  expect([calendarItemKey(meta), shortTextOf(meta)]).toEqual([key, name]);
});

it.each<[string, CalendarItemMeta, string]>([
  ['seen today', { status: 'checked_in' }, 'في الانتظار'],
  ['cancelled', { status: 'checked_in', canceled_at: '2026-12-21T08:00:00Z' }, 'ملغى'],
  ['of an archived patient', { patient_profile: { first_name: 'ليان', archived_at: '2026-12-21T08:00:00Z' } }, 'مؤرشف'],
  ['done', task, 'مكتملة'],
])('tells readers of the screen of an item that is %s', (_, meta, state) => {
  const { hourMinuteFormatter } = createLocaleFormatters({ locale: 'ar-SY', hourCycle: 'h23' });
  const moment = new Date(2026, 11, 22, 10);
  const label = blockLabelOf(
    {
      start: { day: 0, hours: 10, minutes: 0 },
      end: { day: 0, hours: 11, minutes: 0 },
      meta: { starts_at: moment.toISOString(), ends_at: moment.toISOString(), ...meta } as CalendarItemMeta,
    },
    hourMinuteFormatter,
    moment,
  );
  expect(label.split('، ').slice(-2)).toEqual([expect.stringMatching(/١٠.*١١/), state]);
});
