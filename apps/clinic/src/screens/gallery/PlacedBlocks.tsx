/*
 * Draws calendar blocks at fixed sizes without a calendar grid around them. Each block goes
 * through Placed, which puts a RawBlock in a box and tells it the same width and height. The first
 * group varies the size of a single visit, the second shows each visit at several sizes, and the
 * last varies the kind of item, both alone and as if sharing its column.
 */
import { View } from 'react-native';
import type { AppointmentItemMeta, CalendarItemMeta } from '#/records/appointments/block/calendarItem';
import { RawBlock } from '#/records/appointments/block/RawBlock';
import { TaskCompletionToggle } from '#/records/tasks/TaskCompletionToggle';
import { OTHERS } from './madeUpCalendarItems';
import { Sample } from './Sample';

/**
 * Crossed with five widths in the first group, which gives 35 blocks of the same visit.
 */
const HEIGHTS = [6, 13, 20, 30, 44, 56, 88];
/**
 * Each look is spread over the first visit and replaces whole top-level fields. An empty
 * `patient_profile` therefore leaves no name from the visit behind, as nested fields are not
 * merged.
 */
const LOOKS: readonly CalendarItemMeta[] = [
  { assigned_doctor_user_id: 'rana' },
  { patient_profile: { first_name: 'ليان', archived_at: '2026-12-22T08:00:00Z' } },
  { patient_profile: {}, color: null },
];
/**
 * `meta` may be missing, which the last group uses to draw a block with no item data.
 */
type PlacedProps = { meta?: CalendarItemMeta; height: number; width: number; lanes?: number };

/**
 * The time span is the same 9:30 to 11:00 for each block, so the size comes from the props and not
 * from the duration. `lanes` only tells the block how many share its slot; the 80 wide blocks of
 * the last group pass 2.
 */
const Placed = ({ meta, height, width, lanes = 1 }: PlacedProps) => (
  <View className="overflow-hidden p-px" style={{ width, height }}>
    <RawBlock
      timeSpan={{ start: { day: 0, hours: 9, minutes: 30 }, end: { day: 0, hours: 11, minutes: 0 }, meta }}
      columnIndex={0}
      indexOfTimeInOverlappingBlocks={0}
      numOfOverlappingBlocks={lanes}
      drawnHeight={height}
      drawnWidth={width}
      TaskToggle={TaskCompletionToggle}
    />
  </View>
);

/** Blocks as a day's grid draws them, in all sizes and states. */
export function PlacedBlocks({ visits }: { visits: readonly AppointmentItemMeta[] }) {
  // Falls back to an empty object when there are no visits. The first and last groups then still
  // draw, while the status group, which maps over `visits`, stays empty.
  const [visit = {}] = visits;
  return (
    <>
      <Sample title="بين ساعات اليوم، بحسب المكان">
        {[300, 150, 80, 44, 30].flatMap((width) =>
          HEIGHTS.map((height) => <Placed key={`${width} ${height}`} meta={visit} width={width} height={height} />),
        )}
      </Sample>
      <Sample title="بحسب الحالة">
        {[150, 80, 44, 30, 12].flatMap((width) =>
          [80, 48, 25, 6].flatMap((height) =>
            visits.map((meta, index) => (
              <Placed
                // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes
                key={`${width} ${height} ${index}`}
                meta={meta}
                width={width}
                height={height}
              />
            )),
          ),
        )}
      </Sample>
      {[150, 80].map((width) => (
        <Sample key={width} title={width === 80 ? 'متجاورة' : 'بحسب النوع'}>
          {[...LOOKS.map((look) => ({ ...visit, ...look }) as CalendarItemMeta), ...OTHERS, undefined].map(
            (meta, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes
              <Placed key={index} meta={meta} width={width} height={80} lanes={width === 80 ? 2 : 1} />
            ),
          )}
        </Sample>
      ))}
    </>
  );
}
