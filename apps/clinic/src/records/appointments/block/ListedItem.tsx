import { Fragment, isValidElement } from 'react';
import { View } from 'react-native';
import type { DayTime } from '../../../components/calendar/dayTime';
import { Icon } from '../../../components/Icon';
import { SensitiveText } from '../../../components/sensitive/SensitiveText';
import { Text } from '../../../components/Text';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { formatClockTimeCached, formatTimeOfDayPartsCached } from '../../../library/locale/timeOfDayTexts';
import type { LabelColors } from '../../../utils/labelColorUtils';
import { mergeClasses } from '../../../utils/mergeClasses';
import { ArchivedPatientBadge } from '../../patients/ArchivedPatientBadge';
import { ToothIcon } from '../../teeth/ToothIcon';
import type { ToothId } from '../../teeth/toothIds';
import { useToothNumbersText } from '../../teeth/useToothNumbersText';
import { blockTextsOf } from './blockTexts';
import { type CalendarItemSpan, isAppointment, isDoneOrCancelled } from './calendarItem';

const DOT = '\u2002·\u2002';

type TimeProps = { at: DayTime; color: string; className: string };

/** In a column of its own the hours stand below each other, so what part of the day it is comes after them, small. */
function TimeOfDay({ at: { hours, minutes }, color, className }: TimeProps) {
  const { hourMinuteFormatter } = useLocale();
  const minute = hours * 60 + minutes;
  const half = formatTimeOfDayPartsCached(hourMinuteFormatter, minute).find(({ type }) => type === 'dayPeriod');
  return (
    <Text numberOfLines={1} className={className} style={{ color }}>
      {formatClockTimeCached(hourMinuteFormatter, minute)}
      <Text className="font-sans text-2xs" style={{ color }}>
        {half && ` ${half.value}`}
      </Text>
    </Text>
  );
}

type FactProps = { text: string; color: string; className?: string };

const Fact = ({ text, color, className = 'shrink' }: FactProps) => (
  <SensitiveText numberOfLines={1} className={`text-xs ${className}`} style={{ color }}>
    {text}
  </SensitiveText>
);

const Teeth = ({ value, color }: { value: readonly ToothId[]; color: string }) => (
  <View className="max-w-[35%] shrink-0 flex-row items-center gap-1">
    <Icon as={ToothIcon} color={color} className="size-3.5" />
    <Fact text={useToothNumbersText(value)} color={color} />
  </View>
);

type Props = { span: CalendarItemSpan; colors: Pick<LabelColors, 'text' | 'textSub'> };

/** A row of a list: when, then who or what, then the rest. */
export function ListedItem({ span: { start, end, meta = {} }, colors: { text: color, textSub } }: Props) {
  const { name, detail } = blockTextsOf(meta);
  const { treatment, assigned_doctor_name: doctor, notes, patient_profile } = isAppointment(meta) ? meta : {};
  const teeth = treatment?.tooth_ids ?? [];
  const facts = [
    detail && <Fact key="detail" text={detail} color={textSub} />,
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
          <SensitiveText
            numberOfLines={1}
            className={mergeClasses('shrink font-semibold text-sm', isDoneOrCancelled(meta) && 'line-through')}
            style={{ color }}
          >
            {name}
          </SensitiveText>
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
