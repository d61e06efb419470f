import { clockRangeTextOf, clockTextOf } from '#/components/calendar/clockTexts';
import type { DayTimeRange } from '#/components/calendar/dayTime';
import { Icon } from '#/components/Icon';
import { PlainText } from '#/components/plain/PlainText';
import { PlainView } from '#/components/plain/PlainView';
import { useLocale } from '#/library/locale/LocaleProvider';
import { BlockDoctorAvatar } from '#/records/team/BlockDoctorAvatar';
import { AppointmentStatusBadge } from './AppointmentStatusBadge';
import type { BlockLine } from './blockRoom';
import { blockTextsOf } from './blockTexts';
import { type CalendarItemMeta, isStillToCome, ownerIdOf } from './calendarItem';
import type { VisitState } from './visitState';
import { VISIT_STATE_LOOKS } from './visitStateLooks';

export type BlockFacts = {
  timeSpan: DayTimeRange;
  meta: CalendarItemMeta;
  state: VisitState | null;
  /** The name of the member to whom the item belongs. */
  owner?: string;
  /** Tells the patient from others of the same name. */
  number?: string;
};

type Props = BlockFacts & {
  line: BlockLine;
  /** Whether it is a line below the name, which is as high as the face in it. */
  isBelow?: boolean;
  color: string;
};

/** What a line of a block shows besides the item's name. Its state and its owner stand at the end of the line. */
export function BlockLineItems({ line, isBelow, timeSpan, meta, state, owner, number, color }: Props) {
  const { clockFormatter } = useLocale();
  const ownerId = ownerIdOf(meta);
  return (
    <>
      {line.number && (
        <PlainText
          isSensitive
          className={`shrink-0 font-num ${line.number === 'xs' ? 'text-xs' : 'text-2xs'}`}
          style={{ color }}
        >
          {number}
        </PlainText>
      )}
      {line.time && (
        <PlainText className="shrink-0 font-num text-xs" style={{ color }}>
          {line.time === 'range'
            ? clockRangeTextOf(timeSpan, clockFormatter)
            : clockTextOf(timeSpan.start, clockFormatter)}
        </PlainText>
      )}
      {line.hasDetail && (
        <PlainText isSensitive lines={1} className="font-sans text-xs" style={{ color }}>
          {blockTextsOf(meta).detail}
        </PlainText>
      )}
      {(line.state || line.owner) && (
        <PlainView className="ms-auto flex-row items-center gap-1">
          {state && line.state === 'words' && <AppointmentStatusBadge state={state} className="py-0" />}
          {state && line.state === 'sign' && (
            <Icon as={VISIT_STATE_LOOKS[state].icon} className={`size-3 ${VISIT_STATE_LOOKS[state].color}`} />
          )}
          {line.owner === 'name' && (
            <PlainText isSensitive className="font-sans text-xs" style={{ color }}>
              {owner}
            </PlainText>
          )}
          {line.owner && ownerId && (
            <BlockDoctorAvatar
              userId={ownerId}
              isComing={isStillToCome(meta)}
              className={isBelow ? 'static' : 'static -my-0.5'}
            />
          )}
        </PlainView>
      )}
    </>
  );
}
