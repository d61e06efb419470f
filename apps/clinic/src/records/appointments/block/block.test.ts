import { expect, it } from 'vitest';
import { createLocaleFormatters } from '#/library/locale/createLocaleFormatters';
import { type BlockDensity, blockDensity, showsCornerDecorations } from './blockDensity';
import { blockLabelOf } from './blockLabelOf';
import { type BlockContent, type BlockSize, blockStepsOf, roomOfBlock } from './blockRoom';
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

const USUAL = { text: 0.95, space: 1 };
const LARGE = { text: 1.14, space: 1 };
const COMPACT = { text: 0.95, space: 0.82 };
const visit: BlockContent = {
  name: 'عبد الرحمن الخطيب',
  detail: 'واقية ليلية',
  signs: 0,
  isWaiting: false,
  hasFace: true,
};
const short = { ...visit, name: 'أنس الزعبي' };
const waiting = { ...visit, status: 'في الانتظار', isWaiting: true };
const done = { ...short, status: 'منتهٍ' };
const task = { name: 'الاتصال بمخبر النور', signs: 1, isWaiting: false, hasFace: false };

/** Its lines, from the name down; what stands beside each other is joined by "+". */
const drawn = (content: BlockContent, size: Partial<BlockSize>, scale = USUAL) => {
  const room = roomOfBlock(
    content,
    { minutes: 60, drawnHeight: 100, drawnWidth: 250, hasNeighbours: false, ...size },
    scale,
  );
  const first = [
    room.hasWaitingSign && 'waits',
    room.hasSigns && 'sign',
    room.name && `name ${room.name}${room.lines === 2 ? ' on 2 lines' : ''}`,
    room.detail === 'beside' && 'detail',
    room.corner?.place === 'top' && room.corner.holds,
  ];
  const below = [room.detail === 'below' && 'detail', room.time, room.corner?.place === 'bottom' && room.corner.holds];
  return [first.filter(Boolean).join(' + '), ...below].filter(Boolean).join(' / ');
};

it.each<[string, BlockContent, Partial<BlockSize>, typeof USUAL | undefined, string]>([
  ['a day for itself', visit, {}, USUAL, 'name sm + face / detail / range'],
  ['the largest texts', visit, {}, LARGE, 'name sm + face / detail / range'],
  ['a neighbour', visit, { drawnWidth: 125, hasNeighbours: true }, USUAL, 'name sm on 2 lines + face / detail / start'],
  ['two neighbours', visit, { drawnWidth: 85, hasNeighbours: true }, USUAL, 'name sm on 2 lines / detail / start'],
  ['a short name there', short, { drawnWidth: 85, hasNeighbours: true }, USUAL, 'name sm / detail / start / face'],
  ['a week’s lane', visit, { drawnWidth: 40 }, COMPACT, 'name xs on 2 lines / face'],
  ['a lane for no letters', visit, { drawnWidth: 24 }, USUAL, ''],
  [
    'three quarters of an hour',
    visit,
    { minutes: 45, drawnHeight: 75, drawnWidth: 85 },
    USUAL,
    'name sm on 2 lines / detail',
  ],
  ['half an hour', visit, { minutes: 30, drawnHeight: 50 }, USUAL, 'name sm + face / detail'],
  ['half an hour in a lane', visit, { minutes: 30, drawnHeight: 50, drawnWidth: 85 }, USUAL, 'name sm on 2 lines'],
  [
    'the same, with the largest texts',
    visit,
    { minutes: 30, drawnHeight: 50, drawnWidth: 85 },
    LARGE,
    'name sm / detail',
  ],
  ['a quarter of an hour', visit, { minutes: 15, drawnHeight: 25 }, USUAL, 'name xs + detail'],
  ['a quarter in a lane', visit, { minutes: 15, drawnHeight: 25, drawnWidth: 85 }, USUAL, 'name xs'],
  ['five minutes', visit, { minutes: 5, drawnHeight: 8 }, USUAL, ''],
  ['what is seen above another', visit, { drawnHeight: 30, isCovered: true }, USUAL, 'name sm + detail + face'],
  [
    'more of it',
    visit,
    { drawnHeight: 120, drawnWidth: 85, isCovered: true },
    USUAL,
    'name sm on 2 lines / detail / start',
  ],
  ['nothing of it', visit, { drawnHeight: 0, isCovered: true }, USUAL, ''],
  ['a badge', done, { minutes: 30, drawnHeight: 50, drawnWidth: 131 }, COMPACT, 'name sm + status / detail'],
  ['a badge in a lane', done, { drawnWidth: 85, drawnHeight: 100 }, USUAL, 'name sm / detail / start / status'],
  ['who waits', waiting, { drawnWidth: 250 }, USUAL, 'name sm + status / detail / range'],
  ['who waits in a lane', waiting, { drawnWidth: 85 }, USUAL, 'waits + name sm on 2 lines / detail / start'],
  ['a task', task, { minutes: 0, drawnHeight: 30, drawnWidth: 131 }, USUAL, 'sign + name sm'],
  ['a task without room for its box', task, { minutes: 0, drawnHeight: 30, drawnWidth: 48 }, USUAL, 'name xs'],
])('shows whole what fits into %s', (_, content, size, scale, expected) => {
  expect(drawn(content, size, scale)).toBe(expected);
});

it('shows the same between two steps of its height', () => {
  for (const scale of [USUAL, LARGE, COMPACT]) {
    const { heights } = blockStepsOf(scale);
    for (const content of [visit, short, waiting, done, task]) {
      for (const drawnWidth of [32, 64, 128, 256]) {
        for (let drawnHeight = 0; drawnHeight < 160; drawnHeight++) {
          const step = heights.findLast((height) => height <= drawnHeight) ?? 0;
          const size = { minutes: 90, drawnWidth, hasNeighbours: false };
          expect(roomOfBlock(content, { ...size, drawnHeight }, scale)).toEqual(
            roomOfBlock(content, { ...size, drawnHeight: step }, scale),
          );
        }
      }
    }
  }
});

it('mixes colours as the accessible ones are written, half a step rounded up', () => {
  expect(mixRgb('rgb(100, 100,100)', WHITE, 0.5)).toBe('rgb(178, 178, 178)');
  expect(mixRgb('rgb(200, 100, 0)', BLACK, 0.1)).toBe('rgb(180, 90, 0)');
  expect(mixRgb('#2f7680', BLACK, 0.5)).toBe('#2f7680');
});

const call = { type: 'task', id: 'call', description: 'اتصال', completed_at: '2026-12-22T08:00:00Z' } as TaskItemMeta;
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
  [call, 'task-call', 'اتصال'],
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
  ['done', call, 'مكتملة'],
])('tells readers of the screen of an item that is %s', (_, meta, state) => {
  const { clockFormatter } = createLocaleFormatters({ locale: 'ar-SY', hourCycle: 'h23' });
  const moment = new Date(2026, 11, 22, 10);
  const label = blockLabelOf(
    {
      start: { day: 0, hours: 10, minutes: 0 },
      end: { day: 0, hours: 11, minutes: 0 },
      meta: { starts_at: moment.toISOString(), ends_at: moment.toISOString(), ...meta } as CalendarItemMeta,
    },
    clockFormatter,
    moment,
  );
  expect(label.split('، ').slice(-2)).toEqual([expect.stringMatching(/١٠.*١١/), state]);
});
