import { Text } from 'react-native';
import type { QuickActionPillGroupItem } from '#/components/pills/QuickActionPills.types';
import { useSensitiveText } from '#/components/sensitive/SensitiveText';
import { DoctorFace } from './DoctorFace';

type Member = { key: string; userId: string | null; textValue: string };

/** A plain `Text`, which inherits the look of the text around it, both on the pill and in its menu. */
const Name = ({ children }: { children: string }) => <Text {...useSensitiveText()}>{children}</Text>;

/** A member as an option of a filter pill. The prefix tells its value from those of the pill's other groups. */
export const doctorPillOption = ({ key, userId, textValue }: Member, prefix = ''): QuickActionPillGroupItem => {
  const name = textValue || '(بدون اسم)';
  return {
    value: prefix + key,
    label: <Name>{name}</Name>,
    textLabel: name,
    leading: <DoctorFace userId={userId} name={name} />,
  };
};
