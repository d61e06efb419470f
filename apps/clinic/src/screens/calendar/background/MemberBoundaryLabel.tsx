import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { DoctorFace } from '#/records/team/DoctorFace';
import type { WorkScheduleMember } from '../workHours/calendarHours';

type Props = { member: WorkScheduleMember; head: string; tail: string };

const LOOK = 'text-typography-500 text-xs';

/** "بداية فترة لينا الثانية"; only the name is cut where there is too little room. */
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
