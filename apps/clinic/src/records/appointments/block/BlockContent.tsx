/*
 * Writes the text of an appointment in two layouts: a list row that shows every fact it has, and a
 * block in a day's column that drops facts as room shrinks. Both take their words from `namesOf`,
 * so an appointment without a patient is titled by its service in either. Colours arrive ready
 * from the caller and are set as styles on the small text components that the layouts share.
 */
import { Fragment, isValidElement } from 'react';
import { View } from 'react-native';
import type { DayTime } from '../../../components/calendar/dayTime';
import { Icon } from '../../../components/Icon';
import { SensitiveText } from '../../../components/sensitive/SensitiveText';
import { Text } from '../../../components/Text';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { formatTimeOfDayPartsCached, formatTimeOfDayRangeCached } from '../../../library/locale/timeOfDayTexts';
import { getFullName } from '../../../utils/getFullName';
import type { LabelColors } from '../../../utils/labelColorUtils';
import { mergeClasses } from '../../../utils/mergeClasses';
import { ArchivedPatientBadge } from '../../patients/ArchivedPatientBadge';
import { ToothIcon } from '../../teeth/ToothIcon';
import type { ToothId } from '../../teeth/toothIds';
import { useToothNumbersText } from '../../teeth/useToothNumbersText';
import type { BlockDensity } from './blockDensity';
import { type AppointmentItemMeta, type AppointmentItemSpan, HIDDEN_PATIENT_LABEL, isCancelled } from './calendarItem';

/**
 * Least drawn heights at which the service gets a line of its own and at which the time is added.
 * At 60 the service stands below the name and no time is shown; from 72 on both are.
 */
const SERVICE_FROM_HEIGHT = 50;
const TIME_FROM_HEIGHT = 72;
const DOT = '\u2002·\u2002';

/** Any day without a change of the clocks: only the time of day is written. */
const clockOf = ({ day, hours, minutes }: DayTime) => new Date(2000, 0, 1 + day, hours, minutes);

type Colors = Pick<LabelColors, 'text' | 'textSub' | 'icon'>;
type ContentProps = { span: AppointmentItemSpan; colors: Colors };

/** Where all are one patient's, an appointment is called by its service. */
const namesOf = ({ patient_profile: patient, treatment_type }: AppointmentItemMeta) => {
  // An empty name has to become undefined here: `??` below would keep an empty string and leave
  // the appointment without a title. Without a patient the service moves into `name` and is
  // returned as undefined, so that it isn't written twice.
  const service = treatment_type?.name || undefined;
  return patient
    ? { name: getFullName(patient) || HIDDEN_PATIENT_LABEL, service }
    : { name: service ?? 'موعد', service: undefined };
};

type NameProps = { meta: AppointmentItemMeta; color: string; className?: string };

const Name = ({ meta, color, className }: NameProps) => (
  <SensitiveText
    numberOfLines={1}
    className={mergeClasses('shrink font-semibold text-sm', isCancelled(meta) && 'line-through', className)}
    style={{ color }}
  >
    {namesOf(meta).name}
  </SensitiveText>
);

type TimeProps = { at: DayTime; color: string; className: string };

/** In a column of its own the hours stand below each other, so what part of the day it is comes after them, small. */
function TimeOfDay({ at: { hours, minutes }, color, className }: TimeProps) {
  // The formatter takes minutes since midnight: 14:30 is passed as 870.
  const parts = formatTimeOfDayPartsCached(useLocale().hourMinuteFormatter, hours * 60 + minutes);
  // Joins the wanted parts in the locale's own order. Trimming removes the space that stood
  // between the time and the part of the day; the markup below puts one back. In a format without
  // a part of the day, the second call yields an empty text.
  const write = (isWanted: (type: string) => boolean) =>
    parts
      .filter(({ type }) => isWanted(type))
      .map(({ value }) => value)
      .join('')
      .trim();
  return (
    <Text numberOfLines={1} className={className} style={{ color }}>
      {write((type) => type !== 'dayPeriod')}
      <Text className="font-sans text-2xs" style={{ color }}>{` ${write((type) => type === 'dayPeriod')}`}</Text>
    </Text>
  );
}

type FactProps = { text: string; color: string; className?: string };

/**
 * A given `className` replaces `shrink` instead of adding to it, so a caller that sets a width
 * must also say whether the text may shrink.
 */
const Fact = ({ text, color, className = 'shrink' }: FactProps) => (
  <SensitiveText numberOfLines={1} className={`text-xs ${className}`} style={{ color }}>
    {text}
  </SensitiveText>
);

/**
 * A component of its own because of the hook in it: the row can leave the teeth out without
 * changing the order of its own hooks.
 */
const Teeth = ({ value, color }: { value: readonly ToothId[]; color: string }) => (
  <View className="max-w-[35%] shrink-0 flex-row items-center gap-1">
    <Icon as={ToothIcon} color={color} className="size-3.5" />
    <Fact text={useToothNumbersText(value)} color={color} />
  </View>
);

/** A row of a list: when, then who or what, then the rest. */
export function ListedAppointment({ span: { start, end, meta = {} }, colors }: ContentProps) {
  const { text: color, textSub } = colors;
  const { treatment, assigned_doctor_name: doctor, notes, patient_profile } = meta;
  const { service } = namesOf(meta);
  const teeth = treatment?.tooth_ids ?? [];
  // Missing facts must be dropped before the row is drawn, since a dot is put before each fact but
  // the first. With no service, the doctor has index 0 and so no dot in front. The keys are used
  // again on the fragments that pair a fact with its dot.
  const facts = [
    service && <Fact key="service" text={service} color={textSub} />,
    // However long the notes are, the others stay legible.
    doctor && <Fact key="doctor" text={doctor} color={textSub} className="max-w-[45%] shrink-0" />,
    teeth.length > 0 && <Teeth key="teeth" value={teeth} color={textSub} />,
    notes && <Fact key="notes" text={notes} color={textSub} />,
  ].filter(isValidElement);
  return (
    <View className="min-h-14 min-w-0 flex-1 flex-row items-center gap-1 py-1.5">
      <View className="w-16 shrink-0">
        <TimeOfDay at={start} color={color} className="font-num-bold text-sm" />
        <TimeOfDay at={end} color={textSub} className="font-num text-xs" />
      </View>
      <View className="min-w-0 flex-1">
        <View className="flex-row items-center gap-1">
          <Name meta={meta} color={color} />
          {patient_profile?.archived_at && <ArchivedPatientBadge />}
        </View>
        <View className="flex-row items-center">
          {facts.map((fact, index) => (
            <Fragment key={fact.key}>
              {index > 0 && (
                <Text className="shrink-0 text-xs" style={{ color: textSub }}>
                  {DOT}
                </Text>
              )}
              {fact}
            </Fragment>
          ))}
        </View>
      </View>
    </View>
  );
}

/**
 * A `drawnHeight` of null sets no limit: at full density everything is then shown.
 */
type PlacedProps = ContentProps & { density: BlockDensity; drawnHeight: number | null; hasCorner: boolean };

/** In a day's column: as much as there is room for. */
export function PlacedAppointment({
  span: { start, end, meta = {} },
  colors,
  density,
  drawnHeight,
  hasCorner,
}: PlacedProps) {
  // Has to stay above the early returns: density can change between renders, and React needs the
  // same hooks each time.
  const { hourMinuteFormatter } = useLocale();
  if (density === 'bar') return null;
  const { text: color, textSub } = colors;
  if (density === 'tiny') return <Name meta={meta} color={color} className="font-medium text-2xs" />;
  // At any density but `full` this is false for every height, so the service stays beside the name
  // and the time is left out.
  const has = (height: number) => density === 'full' && (drawnHeight === null || drawnHeight >= height);
  const { service } = namesOf(meta);
  // Placed once: the two conditions that use it are opposites, so it stands either in the name's
  // row or under it.
  const below = service && <Fact text={service} color={textSub} />;
  return (
    <View className="min-w-0 flex-1 py-0.5">
      <View className={mergeClasses('flex-row items-center gap-1.5', hasCorner && 'pe-16')}>
        <Name meta={meta} color={color} />
        {meta.patient_profile?.archived_at && <ArchivedPatientBadge />}
        {!has(SERVICE_FROM_HEIGHT) && below}
      </View>
      {has(SERVICE_FROM_HEIGHT) && below}
      {has(TIME_FROM_HEIGHT) && (
        <Text numberOfLines={1} className="font-num text-xs" style={{ color: textSub }}>
          {formatTimeOfDayRangeCached(hourMinuteFormatter, clockOf(start), clockOf(end))}
        </Text>
      )}
    </View>
  );
}
