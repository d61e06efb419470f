import { useValue } from '@legendapp/state/react';
import ArrowDownFromLine from 'lucide-react-native/icons/arrow-down-from-line';
import ArrowUpToLine from 'lucide-react-native/icons/arrow-up-to-line';
import { memo } from 'react';
import { View } from 'react-native';
import { dayPercent } from '../../../components/calendar/cells';
import { Icon } from '../../../components/Icon';
import { Text } from '../../../components/Text';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { boundaryLabelParts, boundaryLabelText } from '../workHours/boundaryLabels';
import { workScheduleMember$ } from '../workHours/calendarHours';
import type { BoundaryMarker } from '../workHours/dayProfile';
import { MemberBoundaryLabel } from './MemberBoundaryLabel';
import { useColumnDayProfile } from './useColumnDayProfile';

/** The clinic's text is given more room than it needs: the column cuts off what it has none for. */
function BoundaryText({ boundary }: { boundary: BoundaryMarker }) {
  const { ordinal } = useLocale();
  const member = useValue(workScheduleMember$);
  return member ? (
    <MemberBoundaryLabel member={member} {...boundaryLabelParts(boundary, ordinal)} />
  ) : (
    <Text className="w-60 shrink-0 text-typography-500 text-xs">{boundaryLabelText(boundary, ordinal)}</Text>
  );
}

/** Says where the working hours of a day begin and end. */
export const DayColumnLabels = memo(({ date, hasText }: { date: Date; hasText: boolean }) => {
  const { boundaries, numRows } = useColumnDayProfile(date);
  return boundaries.map((boundary) => (
    <View
      key={boundary.row}
      className="absolute start-1 end-1 flex-row items-center gap-1 pt-px"
      style={{ top: dayPercent(boundary.row, numRows) }}
    >
      <Icon
        as={/start/.test(boundary.kind) ? ArrowDownFromLine : ArrowUpToLine}
        className="size-3 text-typography-500"
      />
      {hasText && <BoundaryText boundary={boundary} />}
    </View>
  ));
});
