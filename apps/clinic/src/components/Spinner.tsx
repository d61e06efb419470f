import { ActivityIndicator } from 'react-native';
import { useIsLate } from './useIsLate';

type Props = { size?: 'small' | 'large'; label?: string; colorClassName?: string };

/** Something is on its way. What arrives at once shows no spinner at all. */
export const Spinner = ({ size = 'small', label = 'جارٍ التحميل', colorClassName = 'accent-primary-600' }: Props) =>
  useIsLate(true) ? <ActivityIndicator aria-label={label} size={size} colorClassName={colorClassName} /> : null;
