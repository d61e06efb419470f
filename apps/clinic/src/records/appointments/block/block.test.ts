/*
 * Checks the plain functions behind the blocks, without rendering a component: what fits into a
 * block, the keys and short texts of items, the mixing of colours and the label for screen
 * readers. The layout tests share the contents defined first and the three scales. For the big
 * table, a computed room is condensed into one line of text, so that each case can state its whole
 * layout as a string. The later tests use their own small items and a fixed moment as the present.
 */
import { expect, it } from 'vitest';
import { createLocaleFormatters } from '#/library/locale/createLocaleFormatters';
import { blockLabelOf } from './blockLabelOf';
import { type BlockContent, type BlockLine, type BlockSize, blockStepsOf, nameSizeOf, roomOfBlock } from './blockRoom';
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

/**
 * LARGE differs from this in its text alone and COMPACT in its space alone, so a result that
 * changes between two scales can be traced to one factor.
 */
const USUAL = { text: 0.95, space: 1 };
const LARGE = { text: 1.14, space: 1 };
const COMPACT = { text: 0.95, space: 0.82 };
const visit: BlockContent = {
  name: 'عبد الرحمن الخطيب',
  firstName: 'عبد الرحمن',
  detail: 'واقية ليلية',
  hasTime: true,
  signs: 0,
  owner: 'رنا الحلبي',
};
/**
 * Replaces only the names. The detail, time and owner of the long-named visit stay, so differing
 * results come from the length of the name.
 */
const short = { ...visit, name: 'أنس الزعبي', firstName: 'أنس' };
const waiting = { ...short, state: { words: 'في الانتظار' } };
/**
 * An empty state is still a state: it has no words to write out, but its sign is drawn, as the
 * cases of who is done show.
 */
const done = { ...short, state: {} };
const namesake = { ...short, number: '١١٤٣' };
/**
 * Has neither a first name nor a detail or owner, so there is little to drop. Its one sign is the
 * "box" in the expected texts.
 */
const task = { name: 'الاتصال بمخبر النور', hasTime: true, signs: 1 };

/**
 * Absent parts come out falsy and are filtered out later. The order is set here, so the expected
 * texts tell which parts a line has, not how they are arranged on screen. An owner shown by name
 * is written as "doctor" to keep it apart from the name of the item.
 */
const write = ({ number, time, hasDetail, state, owner }: BlockLine) => [
  number && `number ${number}`,
  time,
  hasDetail && 'detail',
  state,
  owner === 'name' ? 'doctor' : owner,
];

/** The lines that a block shows, separated by "/"; the parts of a line are joined by "+". */
const drawn = (content: BlockContent, size: Partial<BlockSize>, scale = USUAL) => {
  // Each case names only the sizes that matter to it; the rest is a block of 100 by 250 without
  // neighbours.
  const room = roomOfBlock(content, { drawnHeight: 100, drawnWidth: 250, hasNeighbours: false, ...size }, scale);
  const { name, isFirstName, lines } = room;
  const nameLine = name && `${isFirstName ? 'first name' : 'name'} ${name}${lines > 1 ? ` on ${lines} lines` : ''}`;
  // The name and what stands beside it form the first line. A name of size sm on 2 lines with a
  // face beside it, above a line with the start and the detail, gives "name sm on 2 lines + face /
  // start + detail". A block without room for anything gives an empty string.
  return [[room.hasSigns && 'box', nameLine, ...write(room.besideName)], ...room.below.map(write)]
    .map((line) => line.filter(Boolean).join(' + '))
    .join(' / ');
};

// Each row has a title, content, size, scale and expected layout. Read related rows together to
// see what gives way first: the long-named visit at 250 by 50 shows doctor, range and detail, at
// 85 by 50 only the name on 2 lines in xs, and at 85 by 25 only the first name. The number of a
// namesake stays in all of its rows, even where the time and the doctor are dropped.
it.each<[string, BlockContent, Partial<BlockSize>, typeof USUAL | undefined, string]>([
  ['a day for itself', visit, {}, USUAL, 'name sm + doctor / range + detail'],
  ['the largest texts', visit, {}, LARGE, 'name sm + doctor / range + detail'],
  ['a neighbour', visit, { drawnWidth: 125, hasNeighbours: true }, USUAL, 'name sm on 2 lines + face / start + detail'],
  ['two neighbours', visit, { drawnWidth: 85, hasNeighbours: true }, USUAL, 'name sm on 3 lines / start + face'],
  [
    'two neighbours, with a short name',
    short,
    { drawnWidth: 85, hasNeighbours: true },
    USUAL,
    'name sm on 2 lines + face / start / detail',
  ],
  ['a week’s lane', visit, { drawnWidth: 48 }, COMPACT, 'name 2xs on 3 lines / start / face'],
  ['a narrower lane', visit, { drawnWidth: 40 }, COMPACT, 'name 2xs on 3 lines / start / face'],
  ['the narrowest lane', short, { drawnWidth: 30 }, COMPACT, 'name 2xs on 2 lines / face'],
  ['a lane for no letters', visit, { drawnWidth: 20 }, USUAL, ''],
  ['half an hour', visit, { drawnHeight: 50 }, USUAL, 'name sm + doctor / range + detail'],
  ['half an hour in a lane', visit, { drawnHeight: 50, drawnWidth: 85 }, USUAL, 'name xs on 2 lines'],
  ['half an hour in a narrow lane', short, { drawnHeight: 50, drawnWidth: 44 }, COMPACT, 'name xs on 2 lines'],
  [
    'half an hour in a narrow lane, with the largest texts',
    short,
    { drawnHeight: 50, drawnWidth: 44 },
    LARGE,
    'name 2xs on 2 lines',
  ],
  ['a quarter of an hour', visit, { drawnHeight: 25 }, USUAL, 'name xs + start + doctor'],
  ['a quarter of an hour in a lane', visit, { drawnHeight: 25, drawnWidth: 85 }, USUAL, 'first name xs'],
  ['a quarter of an hour in a narrow lane', short, { drawnHeight: 25, drawnWidth: 44 }, COMPACT, 'first name xs'],
  [
    'a quarter of an hour in the narrowest lane, with the largest texts',
    short,
    { drawnHeight: 25, drawnWidth: 31 },
    LARGE,
    'first name 2xs',
  ],
  ['five minutes', visit, { drawnHeight: 8 }, USUAL, ''],
  ['what is seen above another', visit, { drawnHeight: 30, isCovered: true }, USUAL, 'name sm + start + doctor'],
  ['what is wholly covered by another', visit, { drawnHeight: 0, isCovered: true }, USUAL, ''],
  ['who is done', done, { drawnHeight: 50, drawnWidth: 131 }, COMPACT, 'name sm + sign + face / range'],
  ['who is done in a lane', done, { drawnWidth: 85 }, USUAL, 'name sm on 2 lines + sign / start + face / detail'],
  ['who waits', waiting, {}, USUAL, 'name sm + words + doctor / range + detail'],
  ['who waits, with the largest texts', waiting, { drawnWidth: 150 }, LARGE, 'name sm + face / range / words / detail'],
  ['who waits in a lane', waiting, { drawnWidth: 85 }, USUAL, 'name sm on 2 lines + sign / start + face / detail'],
  ['who waits for half an hour', waiting, { drawnWidth: 60, drawnHeight: 50 }, COMPACT, 'name xs on 2 lines + sign'],
  ['who waits in a narrow lane', waiting, { drawnWidth: 40 }, COMPACT, 'name xs on 2 lines / start / sign'],
  ['who waits for a quarter of an hour', waiting, { drawnWidth: 60, drawnHeight: 25 }, COMPACT, 'first name xs + sign'],
  ['a namesake', namesake, {}, USUAL, 'name sm + number xs + doctor / range + detail'],
  [
    'a namesake in a lane',
    namesake,
    { drawnWidth: 85 },
    USUAL,
    'name sm on 2 lines + face / number xs / start / detail',
  ],
  [
    'a namesake for half an hour in a lane',
    namesake,
    { drawnHeight: 50, drawnWidth: 85 },
    USUAL,
    'name xs / number xs',
  ],
  [
    'a namesake for a quarter of an hour in a lane',
    namesake,
    { drawnHeight: 25, drawnWidth: 85 },
    USUAL,
    'first name xs + number xs',
  ],
  ['a namesake in a narrow lane', namesake, { drawnWidth: 34 }, USUAL, 'name xs on 2 lines / number 2xs / face'],
  ['a task', task, { drawnHeight: 30, drawnWidth: 131 }, USUAL, 'box + name 2xs'],
  ['a narrow task', task, { drawnHeight: 30, drawnWidth: 48 }, USUAL, 'box + name 2xs'],
])('shows whole what fits into %s', (_, content, size, scale, expected) => {
  expect(drawn(content, size, scale)).toBe(expected);
});

it('tells that a line has no room for a whole detail', () => {
  const absence = { name: 'فترة بلا مواعيد', detail: 'رنا الحلبي: إجازة', hasTime: false, signs: 1 };
  // Only the width varies: at 68 the detail is cut, at 150 it fits.
  const isCutIn = (drawnWidth: number) =>
    roomOfBlock(absence, { drawnHeight: 100, drawnWidth, hasNeighbours: true }, USUAL).isDetailCut;
  expect([68, 150].map(isCutIn)).toEqual([true, false]);
});

it('gives the names of a column one size, wherever that cuts none off', () => {
  // Four contents, two heights and blocks of one or two lanes make 16 rooms for each lane width.
  const sizesIn = (laneWidth: number) => {
    const rooms = [visit, short, waiting, done].flatMap((content) =>
      [50, 100].flatMap((drawnHeight) =>
        [1, 2].map((lanes) => {
          // The size of the name comes from the width of the lane, not of the block: a block over
          // two lanes of 110 is 220 wide, yet is given the size for 110.
          const size = { drawnHeight, drawnWidth: laneWidth * lanes, hasNeighbours: true };
          return roomOfBlock(content, { ...size, nameSize: nameSizeOf(laneWidth) }, USUAL);
        }),
      ),
    );
    // The set keeps each size once, so a single entry means that all 16 names agree.
    return [...new Set(rooms.map(({ name }) => name))];
  };
  expect([110, 70].map(sizesIn)).toEqual([['sm'], ['xs']]);
});

// Whoever rounds a height down to a step before planning gets the same layout as with the exact
// height. The test compares whole heights from 0 to 159 for 3 scales, 6 contents and 2 widths,
// 5760 in all. A new threshold in the planning that is missing from the steps would show up here.
it('shows the same at all heights between two steps', () => {
  for (const scale of [USUAL, LARGE, COMPACT]) {
    const { heights } = blockStepsOf(scale);
    for (const content of [visit, short, waiting, done, namesake, task]) {
      for (const drawnWidth of [40, 150]) {
        for (let drawnHeight = 0; drawnHeight < 160; drawnHeight++) {
          // The highest step that isn't above the height, or 0 below the first. With steps at 20
          // and 38, a height of 30 is compared with 20. This relies on the steps being in
          // ascending order.
          const step = heights.findLast((height) => height <= drawnHeight) ?? 0;
          const size = { drawnWidth, hasNeighbours: false };
          expect(roomOfBlock(content, { ...size, drawnHeight }, scale)).toEqual(
            roomOfBlock(content, { ...size, drawnHeight: step }, scale),
          );
        }
      }
    }
  }
});

it('mixes colours as the accessible ones are written, half a step rounded up', () => {
  // Each channel goes halfway to 255: 100 + 155 * 0.5 = 177.5, rounded up to 178. The missing
  // space in the input is deliberate, as the parser must accept both spellings.
  expect(mixRgb('rgb(100, 100,100)', WHITE, 0.5)).toBe('rgb(178, 178, 178)');
  // A tenth of the way to black leaves 90 percent: 200 becomes 180, 100 becomes 90, and 0 stays.
  expect(mixRgb('rgb(200, 100, 0)', BLACK, 0.1)).toBe('rgb(180, 90, 0)');
  // A colour in another notation comes back unchanged instead of failing.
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
/**
 * Has no id or title of its own: the cases below expect its key from the remote half and its text
 * from the local one.
 */
const hybrid: CalendarItemMeta = { type: 'calendar-event-hybrid', color: null, remote, local };

// The key of an appointment is its bare id, and the other keys carry a prefix, so that equal ids
// of different kinds don't collide. Without an id the key is null, even for a hybrid event whose
// remote half lacks one. The texts fall back as well: a blocked time without a member means that
// the clinic is closed, even if a name is still there, and a patient without a name is described
// as one the user may not see.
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
])('gives %o the key %s and the short text "%s"', (meta, key, name) => {
  expect([calendarItemKey(meta), shortTextOf(meta)]).toEqual([key, name]);
});

/**
 * Months count from 0, so 11 is December. The time is local, which keeps the cases independent of
 * the machine's time zone. Negative hours roll back: -7 is 17:00 on the day before.
 */
const at = (hour: number) => new Date(2026, 11, 22, hour).toISOString();

// The present is 10:00 in each case. A visit from 9 to 11 without a status is therefore late, and
// a patient checked in for 7 to 8 still waits, but one checked in the day before merely attended.
// A cancellation outranks the check-in.
it.each<[string, CalendarItemMeta, string]>([
  ['of a patient who waits', { status: 'checked_in' }, 'في الانتظار'],
  ['waited for', { starts_at: at(9), ends_at: at(11) }, 'متأخر'],
  ['who may still wait in the evening', { status: 'checked_in', starts_at: at(7), ends_at: at(8) }, 'في الانتظار'],
  ['left as waiting the day before', { status: 'checked_in', starts_at: at(-7), ends_at: at(-6) }, 'حضر'],
  ['missed', { status: 'no_show' }, 'لم يحضر'],
  ['cancelled', { status: 'checked_in', canceled_at: '2026-12-21T08:00:00Z' }, 'ملغى'],
  ['of an archived patient', { patient_profile: { first_name: 'ليان', archived_at: '2026-12-21T08:00:00Z' } }, 'مؤرشف'],
  ['done', call, 'مكتملة'],
])('has a label for screen readers that tells the state of an item: %s', (_, meta, state) => {
  // With a 24-hour clock no "ص" or "م" comes between the digits that the pattern below looks for.
  const { clockFormatter } = createLocaleFormatters({ locale: 'ar-SY', hourCycle: 'h23' });
  // The spoken times come from start and end, 10 to 11, while the state follows starts_at and
  // ends_at. A case can thus move the visit without changing the times in its label.
  const label = blockLabelOf(
    {
      start: { day: 0, hours: 10, minutes: 0 },
      end: { day: 0, hours: 11, minutes: 0 },
      meta: { starts_at: at(10), ends_at: at(10), assigned_doctor_user_id: 'samer', ...meta } as CalendarItemMeta,
    },
    {
      day: 'الثلاثاء',
      clockFormatter,
      now: new Date(at(10)),
      areArrivalsNoted: true,
      faces: new Map([['samer', 'سامر عيد']]),
    },
  );
  // Only the last four parts are compared: day, times, doctor and state. What comes before them,
  // such as the name, differs between the cases and isn't checked.
  expect(label.split('، ').slice(-4)).toEqual(['الثلاثاء', expect.stringMatching(/١٠.*١١/), 'سامر عيد', state]);
});
