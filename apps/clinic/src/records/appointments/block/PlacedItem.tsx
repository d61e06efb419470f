/*
 * Draws a block from a plan made beforehand: RawBlock asks roomOfBlock what fits and passes the
 * result as the room. That plan decides the size of the name, what stands beside it and which
 * lines follow, and BlockLineItems draws both of the latter. The item and its visit state decide
 * the rest: colours, frame, stripe and strike-through. Nothing is measured here, so a part added
 * without the plan knowing of it may overflow the block.
 */
import type { ComponentType } from 'react';
import { DiagonalStripes } from '#/components/DiagonalStripes';
import { Icon } from '#/components/Icon';
import { ArchiveIcon } from '#/components/icons';
import { PlainText } from '#/components/plain/PlainText';
import { PlainView } from '#/components/plain/PlainView';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import { getTreatmentTypeAccentColor } from '#/records/services/treatmentTypeHexColor';
import { mergeClasses } from '#/utils/mergeClasses';
import { type BlockFacts, BlockLineItems } from './BlockLineItems';
import type { BlockRoom } from './blockRoom';
import { blockTextsOf } from './blockTexts';
import { isAppointment, isCancelled, isDoneOrCancelled, isExternalEvent, type TaskToggleProps } from './calendarItem';
import { ItemMark } from './ItemMark';
import { isOver } from './visitState';
import { VISIT_STATE_LOOKS } from './visitStateLooks';

const NAME = { '2xs': 'font-medium text-2xs', xs: 'font-semibold text-xs', sm: 'font-semibold text-sm' };
/**
 * The stripe is positioned absolutely and takes up no room, so the start padding has to clear it.
 * Narrow leaves 1.5 - 1 = 0.5 spacing steps beside it, and tight, with its thinner stripe, 1 - 0.5
 * = 0.5.
 */
const EDGES = { usual: 'px-2.5', narrow: 'ps-1.5 pe-1', tight: 'ps-1 pe-0.5' };

type Props = BlockFacts & { room: BlockRoom; TaskToggle?: ComponentType<TaskToggleProps> };

/**
 * An appointment, task or event in a day's column, in the colour of its chair or calendar; a finished visit is grey.
 */
export function PlacedItem({ room, TaskToggle, ...facts }: Props) {
  const { meta, state } = facts;
  const getColors = useGetAccessibleColors();
  const { background, highlighted, border, text, textSub, icon } = getColors(isOver(state) ? null : meta.color);
  const isVisit = isAppointment(meta);
  const isCancelledVisit = isVisit && isCancelled(meta);
  // The archive icon then takes the place of the item's own mark, if the plan has room for signs.
  const isArchived = isVisit && Boolean(meta.patient_profile?.archived_at);
  // Hollow blocks get no inline background, since that would win over the background class.
  const isHollow = isExternalEvent(meta) || state === 'missed';

  // Has to agree with the condition in ItemMark: where a checkbox is drawn, the block must not be
  // hidden from screen readers, or they couldn't reach it.
  const hasToggle = meta.type === 'task' && TaskToggle !== undefined;

  // Falsy when the plan has no room for even the smallest name, so that the block is just a
  // coloured bar. A first name on a single line is passed without a limit of lines; one on several
  // lines keeps its limit.
  const name = room.name && (
    <PlainText
      aria-hidden
      isSensitive
      lines={room.isFirstName && room.lines === 1 ? undefined : room.lines}
      className={mergeClasses(
        NAME[room.name],
        // The service is shortened instead.
        room.besideName.hasDetail && 'shrink-0',
        isDoneOrCancelled(meta) && 'line-through',
      )}
      style={{ color: isOver(state) || state === 'missed' ? textSub : text }}
    >
      {room.isFirstName && isVisit ? meta.patient_profile?.first_name : blockTextsOf(meta).name}
    </PlainText>
  );
  // With nothing before or after the name, it is drawn without the row around it, which spares
  // views where many blocks are shown. The check counts the keys of besideName, not their values.
  const hasMore = room.hasSigns || Object.keys(room.besideName).length > 0;
  // A low block centres its text, while a high one starts at the top. A missed visit shows its
  // state three ways: hollow, with a dashed edge, and with the border colour in place of the
  // highlighted one.
  return (
    <PlainView
      // The button that lies over the block has a label with all of this.
      aria-hidden={!hasToggle}
      className={mergeClasses(
        'min-h-1 flex-1 rounded-sm border',
        EDGES[room.edges],
        room.isHigh ? 'py-0.5' : 'justify-center',
        isHollow && 'bg-background-0',
        state === 'missed' && 'border-dashed',
        state && VISIT_STATE_LOOKS[state].frame,
        isCancelledVisit && 'opacity-60 native:overflow-hidden',
      )}
      style={{
        backgroundColor: isHollow ? undefined : background,
        borderColor: state === 'missed' ? border : highlighted,
      }}
    >
      {isCancelledVisit && <DiagonalStripes base={background} accent={highlighted} />}
      {/* Finished visits have no such stripe: colour-blind people tell them by that. */}
      {!isOver(state) && (
        <PlainView
          className={`absolute start-0 top-0 bottom-0 rounded-s-sm ${room.edges === 'tight' ? 'w-0.5' : 'w-1'}`}
          style={{
            backgroundColor: isVisit ? getTreatmentTypeAccentColor(meta.treatment_type?.id, getColors) : border,
          }}
        />
      )}
      {hasMore ? (
        <PlainView className={`flex-row gap-1 ${room.lines === 1 ? 'items-center' : 'items-start'}`}>
          {room.hasSigns && (
            <PlainView className={room.lines === 1 ? '' : 'mt-1'}>
              {isArchived ? (
                <Icon as={ArchiveIcon} color={icon} width={12} height={12} />
              ) : (
                <ItemMark meta={meta} color={icon} TaskToggle={TaskToggle} />
              )}
            </PlainView>
          )}
          {name}
          <BlockLineItems {...facts} line={room.besideName} color={textSub} />
        </PlainView>
      ) : (
        name
      )}
      {room.below.map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: lines are told apart by their place alone
        <PlainView key={index} className="flex-row items-center gap-1">
          <BlockLineItems {...facts} isBelow line={line} color={textSub} />
        </PlainView>
      ))}
    </PlainView>
  );
}
