import { useValue } from '@legendapp/state/react';
import type { ComponentType, ReactNode } from 'react';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { widthOfWords } from '#/library/theme/textExtent';
import { useNamesakeText } from '#/records/patients/namesakes/useNamesakeText';
import { BlockDoctorAvatar } from '#/records/team/BlockDoctorAvatar';
import type { LabelColors } from '#/utils/labelColorUtils';
import { mergeClasses } from '#/utils/mergeClasses';
import { blockScale$ } from './blockScale';
import { shortTextOf } from './blockTexts';
import {
  type CalendarItemMeta,
  isAppointment,
  isDoneOrCancelled,
  ownerIdOf,
  type TaskToggleProps,
} from './calendarItem';
import { ItemMark } from './ItemMark';

/** The widths from which a chip shows its icon, and its details. A narrower one is only a name. */
const MARKED_FROM = 60;
const DETAILED_FROM = 100;
/** What a chip with its owner's face needs besides the width of its name. */
const WITH_FACE = 66;

type Props = {
  meta: CalendarItemMeta;
  colors: Pick<LabelColors, 'text' | 'icon'>;
  drawnWidth?: number;
};

const WIDE = Number.POSITIVE_INFINITY;

/** The icon or checkbox at the start of a chip. */
export const ChipMark = ({
  meta,
  colors,
  TaskToggle,
  drawnWidth = WIDE,
}: Props & { TaskToggle?: ComponentType<TaskToggleProps> }) =>
  drawnWidth >= MARKED_FROM && <ItemMark meta={meta} color={colors.icon} TaskToggle={TaskToggle} />;

/** The name of a chip, and the face of its owner where there is room. */
export function ChipItem({ meta, colors, drawnWidth = WIDE, children }: Props & { children: ReactNode }) {
  const owner = ownerIdOf(meta);
  const isDetailed = drawnWidth >= DETAILED_FROM;
  const { text, space } = useValue(blockScale$);
  const name = shortTextOf(meta);
  const number = useNamesakeText()(isAppointment(meta) ? meta.patient_profile?.number : undefined);
  const hasFace = owner && drawnWidth - WITH_FACE * space >= widthOfWords(name, 'xs', text);
  return (
    <>
      <SensitiveText
        numberOfLines={1}
        className={mergeClasses('flex-1 font-medium text-xs', isDoneOrCancelled(meta) && 'line-through')}
        style={{ color: colors.text }}
      >
        {name}
      </SensitiveText>
      {isDetailed && number && (
        <SensitiveText numberOfLines={1} className="shrink-0 font-num text-xs" style={{ color: colors.text }}>
          {number}
        </SensitiveText>
      )}
      {isDetailed && children}
      {hasFace && <BlockDoctorAvatar userId={owner} className="static pe-0" />}
    </>
  );
}
