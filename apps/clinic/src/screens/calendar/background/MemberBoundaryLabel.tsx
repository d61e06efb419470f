/*
 * Sets the head, the face, the name and the tail side by side in the caller's row. The head and
 * tail refuse to shrink, so a lack of room falls on the name.
 */
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { DoctorFace } from '#/records/team/DoctorFace';
import type { WorkScheduleMember } from '../workHours/calendarHours';

/**
 * An empty tail is not rendered, or the row would add a gap for it.
 */
type Props = { member: WorkScheduleMember; head: string; tail: string };

const LOOK = 'text-typography-500 text-xs';

/** A label such as "بداية فترة لينا الثانية", of which only the name is truncated. */
export const MemberBoundaryLabel = ({ member: { userId, name }, head, tail }: Props) => (
  <>
    <Text className={`${LOOK} shrink-0 web:whitespace-nowrap`}>{head}</Text>
    <DoctorFace userId={userId} name={name} className="size-4" />
    <SensitiveText numberOfLines={1} className={`${LOOK} shrink`}>
      {name}
    </SensitiveText>
    {tail !== '' && <Text className={`${LOOK} shrink-0 web:whitespace-nowrap`}>{tail}</Text>}
  </>
);
