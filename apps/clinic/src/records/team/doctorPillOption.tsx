import { Text } from 'react-native';
import type { QuickActionPillGroupItem } from '#/components/pills/QuickActionPills.types';
import { useSensitiveText } from '#/components/sensitive/SensitiveText';
import { DoctorFace } from './DoctorFace';

type Member = { key: string; userId: string | null; textValue: string };

/** Looks like the words around it, on the pill as in its menu. */
const Name = ({ children }: { children: string }) => <Text {...useSensitiveText()}>{children}</Text>;

/** A member as one of the values of a pill; what the value begins with tells it from the pill's others. */
export const doctorPillOption = ({ key, userId, textValue }: Member, prefix = ''): QuickActionPillGroupItem => {
  const name = textValue || '(بدون اسم)';
  return {
    value: prefix + key,
    label: <Name>{name}</Name>,
    textLabel: name,
    leading: <DoctorFace userId={userId} name={name} />,
  };
};
