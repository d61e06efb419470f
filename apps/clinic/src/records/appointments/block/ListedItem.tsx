/*
 * Draws one item as a row: its times in a column of fixed width, then the name, and under it the
 * smaller facts. The name and detail come from blockTextsOf for items of whatever type, while the
 * fields that only appointments have are read from an empty object for the rest, and so drop out.
 * RawBlockBase draws the frame, the stripe and the status badge around this row.
 */
import { useValue } from '@legendapp/state/react';
import { useContext } from 'react';
import { View } from 'react-native';
import { absoluteMinute, type DayTime } from '#/components/calendar/dayTime';
import { Icon } from '#/components/Icon';
import { WholeParts } from '#/components/lists/WholeParts';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatClockTimeCached, formatTimeOfDayPartsCached } from '#/library/locale/timeOfDayTexts';
import { textScalar$ } from '#/library/theme/scaling';
import { fontSizeOf } from '#/library/theme/textExtent';
import { ArchivedPatientBadge } from '#/records/patients/ArchivedPatientBadge';
import { useNamesakeText } from '#/records/patients/namesakes/useNamesakeText';
import { BlockFacesContext } from '#/records/team/BlockDoctorAvatar';
import { DoctorFace } from '#/records/team/DoctorFace';
import { ToothIcon } from '#/records/teeth/ToothIcon';
import type { ToothId } from '#/records/teeth/toothIds';
import { useToothNumbersText } from '#/records/teeth/useToothNumbersText';
import type { LabelColors } from '#/utils/labelColorUtils';
import { mergeClasses } from '#/utils/mergeClasses';
import { blockTextsOf } from './blockTexts';
import { type CalendarItemSpan, isAppointment, isDoneOrCancelled, ownerIdOf } from './calendarItem';

/** The width of a time with its "ص" or "م", in em. */
const TIME_WIDTH = 4;

type TimeProps = { at: DayTime; color: string; className: string };

/** Two of these stand below each other: "ص" or "م" comes last and in small letters, so that the digits align. */
function TimeOfDay({ at: { hours, minutes }, color, className }: TimeProps) {
  const { clockFormatter } = useLocale();
  // Minutes since midnight: 13:30 becomes 13 * 60 + 30 = 810. The day within the time plays no
  // part.
  const minute = hours * 60 + minutes;
  // A 24-hour clock yields no such part. Then half is undefined and the small text after the
  // digits stays empty.
  const half = formatTimeOfDayPartsCached(clockFormatter, minute).find(({ type }) => type === 'dayPeriod');
  return (
    <Text numberOfLines={1} className={className} style={{ color }}>
      {formatClockTimeCached(clockFormatter, minute)}
      <Text className="font-sans text-2xs" style={{ color }}>
        {half && ` ${half.value}`}
      </Text>
    </Text>
  );
}

/**
 * A component of its own, so that its hook runs only in rows that have teeth: the caller mounts it
 * conditionally, which a hook call in the row itself would not allow.
 */
const Teeth = ({ value, color }: { value: readonly ToothId[]; color: string }) => (
  <View className="flex-row items-center gap-1">
    <Icon as={ToothIcon} color={color} className="size-3.5" />
    <SensitiveText className="text-xs" style={{ color }}>
      {useToothNumbersText(value)}
    </SensitiveText>
  </View>
);

type Props = { span: CalendarItemSpan; colors: Pick<LabelColors, 'text' | 'textSub'> };

/** A row of a list: when, then who or what, then the rest. */
export function ListedItem({ span: { start, end, meta = {} }, colors: { text: color, textSub } }: Props) {
  const { name, detail } = blockTextsOf(meta);
  // For a task or event these are all undefined, and each fact built from them is left out below.
  const { treatment, notes, patient_profile, ...visit } = isAppointment(meta) ? meta : {};
  const ownerId = ownerIdOf(meta);
  // Names by user id, read here for tasks and events. Without the context or an entry the owner is
  // undefined, and the row shows neither face nor name.
  const faces = useContext(BlockFacesContext);
  // Whose a visit is, its list decides: it may be one doctor's.
  const owner = isAppointment(meta) ? visit.assigned_doctor_name : faces?.get(ownerId ?? '');
  // Follows the text size that the user sets: a font size of 20 gives a column of 80. The same
  // width in each row keeps the names aligned, and useValue redraws the row when the scale
  // changes.
  const timeWidth = TIME_WIDTH * fontSizeOf('sm', useValue(textScalar$));
  const teeth = treatment?.tooth_ids ?? [];
  // Called as a function, not used as a component, so that WholeParts receives null for an absent
  // fact instead of an element that renders nothing.
  const draw = (fact: string | null | undefined) =>
    fact ? (
      <SensitiveText numberOfLines={1} className="min-w-0 shrink text-xs" style={{ color: textSub }}>
        {fact}
      </SensitiveText>
    ) : null;
  // The end is left out when it isn't after the start, as for an item without a length. Notes come
  // last among the parts because only the last may be shortened, and that only if there are notes.
  // The namesake hook is called within the markup, so it must stay outside any condition.
  return (
    <View className="min-h-14 min-w-0 flex-1 flex-row items-center gap-1 py-1.5">
      <View className="min-w-16 shrink-0" style={{ width: timeWidth }}>
        <TimeOfDay at={start} color={color} className="font-num-bold text-sm" />
        {absoluteMinute(end) > absoluteMinute(start) && (
          <TimeOfDay at={end} color={textSub} className="font-num text-xs" />
        )}
      </View>
      <View className="min-w-0 flex-1">
        <View className="flex-row items-center gap-1">
          <SensitiveText
            numberOfLines={1}
            className={mergeClasses('shrink font-semibold text-sm', isDoneOrCancelled(meta) && 'line-through')}
            style={{ color }}
          >
            {name}
          </SensitiveText>
          {patient_profile?.archived_at && <ArchivedPatientBadge />}
        </View>
        <WholeParts canShortenLast={Boolean(notes)}>
          {draw(useNamesakeText()(patient_profile?.number))}
          {owner ? (
            <View className="min-w-0 flex-row items-center gap-1">
              <DoctorFace userId={ownerId} name={owner} className="size-4" />
              {draw(owner)}
            </View>
          ) : null}
          {draw(detail)}
          {teeth.length > 0 && <Teeth value={teeth} color={textSub} />}
          {draw(notes)}
        </WholeParts>
      </View>
    </View>
  );
}
