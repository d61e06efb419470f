/*
 * Draws a horizontal strip with one button per hour, showing the faces of the doctors who are free
 * then. The `free` value of an hour has three readings here: null stands for everyone, an empty
 * list for nobody, and a filled list for those doctors. The label for screen readers names all of
 * them, while the faces are cut to a few and a count.
 */
import { Pressable, View } from 'react-native';
import { ResponsiveHorizontalScrollView } from '#/components/pills/ResponsiveHorizontalScrollView';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatTimeOfDayCached } from '#/library/locale/timeOfDayTexts';
import { DoctorFace } from '#/records/team/DoctorFace';
import type { AgendaHour } from './agendaRows';

/** The number of faces that fit under an hour. */
const MOST_FACES = 2;

/**
 * Gets a list, as the caller handles null itself. Five free doctors give two faces and "+3".
 */
function Free({ free }: { free: NonNullable<AgendaHour['free']> }) {
  const { numberFormatter } = useLocale();
  // Negative for a single doctor (1 - 2 = -1), hence the check for more than 0 below.
  const others = free.length - MOST_FACES;
  if (free.length === 0) return <Text className="text-typography-400 text-xs">—</Text>;
  return (
    <View className="flex-row items-center gap-0.5">
      {free.slice(0, MOST_FACES).map(({ memberId, userId, name }) => (
        <DoctorFace key={memberId} userId={userId} name={name} />
      ))}
      {others > 0 && <Text className="text-typography-600 text-xs">{`+${numberFormatter.format(others)}`}</Text>}
    </View>
  );
}

/**
 * The hours must be numbers of one day: "now" would become NaN in the time, and an hour of a
 * second day would repeat a key.
 */
type Props = { hours: readonly AgendaHour[]; onPress: (hour: AgendaHour) => void };

/** The free doctors of each hour, at a glance. A press scrolls the list to that hour, where their names are. */
export function FreeHours({ hours, onPress }: Props) {
  const { clockHourFormatter } = useLocale();
  return (
    <View className="border-outline-200 border-b">
      <ResponsiveHorizontalScrollView>
        <View className="flex-row items-center px-2">
          <Text className="px-2 text-typography-600 text-xs">متاح:</Text>
          {hours.map((item) => {
            // The formatter takes minutes of the day: hour 14 becomes 840.
            const hour = formatTimeOfDayCached(clockHourFormatter, Number(item.hour) * 60);
            // Joining an empty list gives an empty text, which falls through to the word for
            // nobody.
            const names = item.free ? item.free.map(({ name }) => name).join('، ') || 'لا أحد' : 'الجميع';
            return (
              <Pressable
                key={item.hour}
                role="button"
                aria-label={`${hour}، متاح: ${names}`}
                onPress={() => onPress(item)}
                className="h-14 min-w-14 items-center justify-center gap-1 rounded-md px-1.5 active:bg-background-100"
              >
                <Text className="text-typography-700 text-xs">{hour}</Text>
                <View className="h-5 justify-center">
                  {item.free ? <Free free={item.free} /> : <Text className="text-typography-600 text-xs">الجميع</Text>}
                </View>
              </Pressable>
            );
          })}
        </View>
      </ResponsiveHorizontalScrollView>
    </View>
  );
}
