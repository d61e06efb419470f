import type { ComponentType } from 'react';
import { clockRangeTextOf, clockTextOf } from '#/components/calendar/clockTexts';
import type { DayTimeRange } from '#/components/calendar/dayTime';
import { DiagonalStripes } from '#/components/DiagonalStripes';
import { Icon } from '#/components/Icon';
import { ArchiveIcon } from '#/components/icons';
import { PlainText } from '#/components/plain/PlainText';
import { PlainView } from '#/components/plain/PlainView';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import { useLocale } from '#/library/locale/LocaleProvider';
import { getTreatmentTypeAccentColor } from '#/records/services/treatmentTypeHexColor';
import { mergeClasses } from '#/utils/mergeClasses';
import { APPOINTMENT_STATUS_LOOKS } from '../appointmentStatusLooks';
import { BlockCorner } from './BlockCorner';
import { BAR_MIN_HEIGHT } from './blockDensity';
import type { BlockRoom } from './blockRoom';
import { blockTextsOf } from './blockTexts';
import {
  type CalendarItemMeta,
  isAppointment,
  isCancelled,
  isDoneOrCancelled,
  isExternalEvent,
  type TaskToggleProps,
} from './calendarItem';
import { ItemMark } from './ItemMark';

const NAME = { '2xs': 'font-medium text-2xs', xs: 'font-semibold text-xs', sm: 'font-semibold text-sm' };

type Props = {
  timeSpan: DayTimeRange;
  meta: CalendarItemMeta;
  room: BlockRoom;
  TaskToggle?: ComponentType<TaskToggleProps>;
};

/** What takes somebody's time, in the colour of its chair or calendar. */
export function PlacedItem({ timeSpan, meta, room, TaskToggle }: Props) {
  const getColors = useGetAccessibleColors();
  const { clockFormatter } = useLocale();
  const { background, highlighted, border, text, textSub, icon } = getColors(meta.color);
  const texts = blockTextsOf(meta);
  const isVisit = isAppointment(meta);
  const isCancelledVisit = isVisit && isCancelled(meta);
  const isArchived = isVisit && Boolean(meta.patient_profile?.archived_at);

  const { icon: waitingIcon, blockBadge: waitingBadge } = APPOINTMENT_STATUS_LOOKS.checked_in;

  const name = room.name && (
    <PlainText
      isSensitive
      lines={room.lines}
      className={mergeClasses(
        NAME[room.name],
        // What stands beside it gives way.
        room.detail === 'beside' && 'shrink-0',
        isDoneOrCancelled(meta) && 'line-through',
      )}
      style={{ color: text }}
    >
      {texts.name}
    </PlainText>
  );
  const detail = room.detail && texts.detail && (
    <PlainText isSensitive lines={1} className="font-sans text-xs" style={{ color: textSub }}>
      {texts.detail}
    </PlainText>
  );
  const hasSigns = name && room.hasSigns;
  const besideName = room.corner?.place === 'top' && <BlockCorner meta={meta} {...room.corner} />;
  return (
    <PlainView
      className={mergeClasses(
        'flex-1 rounded-sm border',
        room.isNarrow ? 'ps-1.5 pe-1' : 'px-2.5',
        room.isHigh ? 'py-0.5' : 'justify-center',
        isExternalEvent(meta) && 'bg-background-0',
        isCancelledVisit && 'opacity-60 native:overflow-hidden',
      )}
      style={{
        backgroundColor: isExternalEvent(meta) ? undefined : background,
        borderColor: highlighted,
        minHeight: room.isBar ? BAR_MIN_HEIGHT : undefined,
      }}
    >
      {isCancelledVisit && <DiagonalStripes base={background} accent={highlighted} />}
      <PlainView
        className="absolute start-0 top-0 bottom-0 w-1 rounded-s-sm"
        style={{ backgroundColor: isVisit ? getTreatmentTypeAccentColor(meta.treatment_type?.id, getColors) : border }}
      />
      {room.hasWaitingSign || hasSigns || besideName || room.detail === 'beside' ? (
        <PlainView className={`flex-row gap-1.5 ${room.lines === 1 ? 'items-center' : 'items-start'}`}>
          {room.hasWaitingSign && (
            <Icon as={waitingIcon} className={`my-1 ${name ? 'size-3' : 'size-2'} ${waitingBadge.color}`} />
          )}
          {hasSigns && (
            <PlainView className={room.lines === 1 ? '' : 'mt-1'}>
              {isArchived ? (
                <Icon as={ArchiveIcon} color={icon} width={12} height={12} />
              ) : (
                <ItemMark meta={meta} color={icon} TaskToggle={TaskToggle} />
              )}
            </PlainView>
          )}
          {name}
          {room.detail === 'beside' && detail}
          {besideName}
        </PlainView>
      ) : (
        name
      )}
      {room.detail === 'below' && detail}
      {room.time && (
        <PlainText className="font-num text-xs" style={{ color: textSub }}>
          {room.time === 'range'
            ? clockRangeTextOf(timeSpan, clockFormatter)
            : clockTextOf(timeSpan.start, clockFormatter)}
        </PlainText>
      )}
      {room.corner?.place === 'bottom' && <BlockCorner meta={meta} {...room.corner} />}
    </PlainView>
  );
}
