import { useValue } from '@legendapp/state/react';
import ArrowDownFromLine from 'lucide-react-native/icons/arrow-down-from-line';
import ArrowUpToLine from 'lucide-react-native/icons/arrow-up-to-line';
import { memo } from 'react';
import { View } from 'react-native';
import { dayPercent } from '#/components/calendar/cells';
import { MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import { Icon } from '#/components/Icon';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { boundaryLabelParts, boundaryLabelText } from '../workHours/boundaryLabels';
import { workScheduleMember$ } from '../workHours/calendarHours';
import { type DayRoom, isFree, isLegible } from './isLegible';
import { MemberBoundaryLabel } from './MemberBoundaryLabel';
import { useColumnDayProfile } from './useColumnDayProfile';

/** Labels where the working hours of a day begin and end. */
export const DayColumnLabels = memo(({ date, ...room }: DayRoom & { date: Date }) => {
  const { boundaries, numRows } = useColumnDayProfile(date);
  const { ordinal } = useLocale();
  const member = useValue(workScheduleMember$);
  return boundaries.map((boundary) => {
    // Measured without a member's name: that is cut to the room that there is, and then about as long as "الدوام".
    const text = boundaryLabelText(boundary, ordinal);
    const minute = (boundary.row * MINUTES_OF_DAY) / numRows;
    // The icon too: it would show through a cancelled appointment.
    if (!isFree(minute, room)) return null;
    return (
      <View
        key={boundary.row}
        className="absolute start-1 end-1 flex-row items-center gap-1 pt-px"
        style={{ top: dayPercent(boundary.row, numRows) }}
      >
        <Icon
          as={/start/.test(boundary.kind) ? ArrowDownFromLine : ArrowUpToLine}
          className="size-3 text-typography-500"
        />
        {isLegible(text, minute, room) &&
          (member ? (
            <MemberBoundaryLabel member={member} {...boundaryLabelParts(boundary, ordinal)} />
          ) : (
            <Text numberOfLines={1} className="shrink text-typography-500 text-xs">
              {text}
            </Text>
          ))}
      </View>
    );
  });
});
