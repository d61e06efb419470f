import type { QuickActionPillGroupItem } from '../../components/pills/QuickActionPills';
import { SensitiveText } from '../../components/sensitive/SensitiveText';
import { DoctorFace } from './DoctorFace';

type Member = { key: string; textValue: string };

/** A member as one of the values of a pill; what the value begins with tells it from the pill's others. */
export const doctorPillOption = ({ key, textValue }: Member, prefix = ''): QuickActionPillGroupItem => {
  const name = textValue || '(بدون اسم)';
  return {
    value: prefix + key,
    label: <SensitiveText className="text-sm">{name}</SensitiveText>,
    textLabel: name,
    leading: <DoctorFace name={name} />,
  };
};
