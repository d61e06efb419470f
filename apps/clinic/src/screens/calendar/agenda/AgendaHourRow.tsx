/*
 * Renders the heading row of one hour in the agenda, with a note on who is free. The note depends
 * on `free`: null says that everyone is available, an empty list that nobody is, and a filled list
 * goes to `FreeDoctors`. If it is undefined, the hour stands alone.
 */
import { View } from 'react-native';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatTimeOfDayCached } from '#/library/locale/timeOfDayTexts';
import { DoctorFace } from '#/records/team/DoctorFace';
import { mergeClasses } from '#/utils/mergeClasses';
import type { AgendaHour } from './agendaRows';

/** The number of names for which a phone has room. */
const MOST_NAMES = 3;

/**
 * Expects a list with at least one doctor, as the row below ensures; an empty one would leave the
 * label with no names after it.
 */
function FreeDoctors({ free }: { free: NonNullable<AgendaHour['free']> }) {
  const { numberFormatter } = useLocale();
  const named = free.slice(0, MOST_NAMES);
  // With five free doctors, three are named and the remaining two appear as a number; with three
  // or fewer this is 0 and the number is left out.
  const others = free.length - named.length;
  return (
    <>
      <Text className="text-typography-600 text-xs">متاح:</Text>
      {named.map(({ memberId, userId, name, shortName }) => (
        <View key={memberId} className="min-w-0 shrink flex-row items-center gap-1">
          <DoctorFace userId={userId} name={name} />
          <SensitiveText numberOfLines={1} className="shrink text-typography-800 text-xs">
            {shortName}
          </SensitiveText>
        </View>
      ))}
      {others > 0 && (
        <Text className="shrink-0 text-typography-600 text-xs">{`و${numberFormatter.format(others)}`}</Text>
      )}
    </>
  );
}

/** The heading of an hour, with the doctors who are free then. */
export function AgendaHourRow({ item: { hour, free } }: { item: AgendaHour }) {
  const { clockHourFormatter } = useLocale();
  const isNow = hour === 'now';
  return (
    <View
      pointerEvents="none"
      className={mergeClasses(
        'h-10 flex-row items-center gap-2 border-outline-200 border-t bg-background-50 px-4',
        isNow && 'border-primary-600 border-t-2 bg-primary-50',
      )}
    >
      <Text
        role="heading"
        aria-level={3}
        className={mergeClasses('min-w-12 shrink-0 font-semibold text-sm', isNow && 'text-primary-800')}
      >
        {isNow ? 'الآن' : formatTimeOfDayCached(clockHourFormatter, hour * 60)}
      </Text>
      {free === null && <Text className="text-typography-600 text-xs">الجميع متاح</Text>}
      {free?.length === 0 && <Text className="text-typography-500 text-xs">لا أحد متاح</Text>}
      {free && free.length > 0 && <FreeDoctors free={free} />}
    </View>
  );
}
